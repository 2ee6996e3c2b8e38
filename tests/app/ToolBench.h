#pragma once

#include <optional>

#include "app/AppParts.h"
#include "app/OutputVolume.h"
#include "app/PracticeTools.h"
#include "app/services/OutsideServices.h"
#include "audio/FakeAudio.h"
#include "practice/practiceElements.h"

/// What the application lends to its tools, without the rest of it.
class ToolBench {
public:
    Result<void> start() {
        addPracticeElements();
        if (auto started = engine.start(); !started) return started;
        practice.emplace(engine.graph());
        usage.initializeServices();
        return {};
    }
    /// Once started.
    AppParts parts() { return {settings, usage, volume, *practice, stopped}; }
    template <class Model>
    Model& model(const char* id) {
        return dynamic_cast<Model&>(*engine.graph().audioProcessorOfId(id));
    }
    void close() {
        engine.stop();
        stopped.call();
    }

    AudioEngine engine{std::make_shared<FakeAudio>()};
    OutputVolume volume{engine};
    AnalyticsService usage;
    SettingsCode settings;
    std::optional<PracticeTools> practice;

private:
    Observers<> stopped;
};
