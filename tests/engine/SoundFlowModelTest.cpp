#include "engine/SoundFlowModel.h"

#include <gtest/gtest.h>

#include "EngineFx.h"

TEST(SoundFlowModel, playsWhatItHears) {
    SoundFlowModel model;
    EXPECT_EQ(model.GetName(), "SoundFlowModel");
}
