#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/Result.h"
#include "core/formats/xml.h"
#include "engine/graph/AudioProcessor.h"

class AudioGraph;

/// One element of the description, and the processor made from it.
class AGItem {
public:
    using AudioProcessor = qk::audioprocessor::AudioProcessor;

    AGItem(AudioGraph& graph, const XmlElement& element);

    /// Creates the processors from here down. They are the item's, and live as long as it does.
    AudioProcessor* createAndSetupAudioProcessor();
    AudioProcessor& processor() { return *m_processor; }

    const std::string name;  // of the element

private:
    std::unique_ptr<AudioProcessor> createAudioProcessor() const;
    void setupAudioProcessor();
    void setupChildren();
    void enterAndSwitch();

    AudioGraph& m_graph;  // owns the root
    const std::string m_id;
    const bool m_disabled;
    const bool m_autoChooseAnother;
    const bool m_invertOutput;
    std::vector<std::unique_ptr<AGItem>> m_children;
    std::unique_ptr<AudioProcessor> m_processor;  // goes before its children, which it may ask
};

/// The tree of processors as an XML text describes it: groups, adapters and what stands in them.
/// Main thread; it stays until no sound is running any more.
class AudioGraph {
public:
    static Result<std::unique_ptr<AudioGraph>> graphFromXmlDocPath(
        const std::filesystem::path& file);
    static Result<std::unique_ptr<AudioGraph>> graphFromXml(const XmlElement& root);

    AGItem& root() { return *m_root; }
    /// Null when no element has that id, or the processors aren't created yet.
    qk::audioprocessor::AudioProcessor* audioProcessorOfId(const std::string& id) const;

private:
    friend AGItem;

    std::map<std::string, qk::audioprocessor::AudioProcessor*> m_ids;
    std::unique_ptr<AGItem> m_root;
};
