#pragma once

#include <string>

#include "engine/graph/Observable.h"

/// Hears from a metronome, on the main thread; asks it for what it wants to know.
class IMetronomeObserver : public IObserver {
public:
    virtual void metronomeSettingsChanged() {}
    virtual void metronomeActiveChanged() {}
    virtual void metronomeBeatChanged() {}
};

/// The source of the tempo. The main model follows it and pushes tempo and beats per bar down the
/// tree of processors.
class IMetronome : public Observable<IMetronomeObserver> {
public:
    virtual void getTempoRange(float* minimum, float* maximum) = 0;
    virtual float getTempo() = 0;  // beats per minute
    virtual void setTempo(float bpm) = 0;
    virtual int getBeatsPerMeasure() = 0;
    virtual void setBeatsPerMeasure(int beats) = 0;
    virtual int getBeatSampleFactor() = 0;
    virtual float getBeatPosition() = 0;  // in beats from the start of the measure
    virtual void setBeatPosition(float beats) = 0;
    virtual int getSoundPreset() = 0;
    virtual void setSoundPreset(int preset) = 0;
    virtual float getVolumeDB() = 0;
    virtual void setVolumeDB(float db) = 0;

    /// A tool that keeps the time itself locks the metronome, and says why.
    virtual bool isLocked() = 0;
    virtual void lockWithText(const std::wstring& text) = 0;
    virtual std::wstring getLockText() = 0;
    virtual void unlock() = 0;

    virtual void activate() = 0;
    virtual void deactivate() = 0;
    virtual bool isActive() = 0;
};
