#include "screens/packs/PackFaces.h"

#include <gtest/gtest.h>

#include "app/chain/SoundFlowController.h"
#include "packs/OlvexModelTable.h"
#include "screens/chain/EffectLook.h"
#include "support/TempHome.h"

TEST(PackFaces, standInThePickerAndTakeAPlaceInTheChain) {
    SoundFlowModel model;
    OlvexModelTable(model.Manager()).start();
    const PackFaces faces;
    SoundFlowController flow(model);
    model.Fxs().Insert(0, model.Manager().FindDescriptor("Plexi")->CreateFx());
    model.Fxs().Insert(1, model.Manager().FindDescriptor("Twin")->CreateFx());

    const auto& offered = model.Manager().FindCategory("Amp")->GetDescriptors();
    const auto pack = std::ranges::find(offered, std::wstring(L"OlvexAmp"),
                                        [](IFxDescriptor* one) { return one->GetTypeName(); });
    ASSERT_NE(pack, offered.end());
    const EffectLook look = lookOf(**pack);
    EXPECT_FALSE(look.name.isEmpty());
    EXPECT_EQ(look.category, "Amp");
    EXPECT_TRUE(look.picture.isEmpty());

    flow.selectFx(model.Fxs().At(0));
    flow.pickWithDescriptor(**pack);
    CFx* const amp = model.Fxs().At(0);
    EXPECT_EQ(amp->GetDescriptor(), *pack);
    EXPECT_EQ(amp->GetParameterCount(), look.controls);

    // It can't stand in two places, and asking for the second doesn't turn its knobs back.
    amp->SetParameter(0, 0.123f);
    flow.selectFx(model.Fxs().At(1));
    flow.pickWithDescriptor(**pack);
    EXPECT_EQ(model.Fxs().At(1)->GetName(), "Twin");
    EXPECT_EQ(amp->GetParameter(0), 0.123f);
}
