/*
 * Builds a tree of audio processors from XML in two steps. check() goes through the elements
 * first, so that the items can rely on known names and on adapters with exactly one child; then
 * each AGItem takes over its attributes and makes its children. The processors come later, with
 * createAndSetupAudioProcessor(), from the top down: items own them, groups and adapters get plain
 * pointers, and ids enter the map of the graph on the way.
 */
#include "audio/render/AudioGraph.h"

#include "audio/render/audioElements.h"
#include "core/files/files.h"
#include "engine/graph/CMonoToMultiAudioProcessorAdapter.h"
#include "engine/graph/ExclusiveAudioProcessorGroup.h"

using namespace qk::audioprocessor;

namespace {

constexpr char kAdapter[] = "AGMonoToMultiAdapter";

template <class Type>
std::unique_ptr<AudioProcessor> make() {
    return std::make_unique<Type>();
}

using Maker = std::unique_ptr<AudioProcessor> (*)();

const std::map<std::string, Maker>& holders() {
    static const std::map<std::string, Maker> kinds{
        {"AGSerial", make<SerialAudioProcessorGroup>},
        {"AGParallel", make<ParallelAudioProcessorGroup>},
        {"AGExclusive", make<ExclusiveAudioProcessorGroup>},
        {kAdapter, make<CMonoToMultiAudioProcessorAdapter>},
    };
    return kinds;
}

/// Stands where a tool isn't part of this program.
class PassThrough : public AudioProcessor {
public:
    int Process(const ProcessBuffers&) noexcept override { return 0; }
    std::string GetName() override { return "Pass through"; }
};

/// After blanks, signs and zeros: Y, T or a digit.
bool isYes(const std::optional<std::string>& text) {
    // " true" and "007" are yes. "0" and "-0" run out of characters and are no, as are "no" and
    // "0.5", where the point is what counts. A missing attribute is no.
    if (!text) return false;
    const std::size_t at = text->find_first_not_of(" \t\r\n");
    const std::size_t first = at == std::string::npos ? at : text->find_first_not_of("+-0", at);
    return first != std::string::npos &&
           std::string_view("YyTt123456789").find((*text)[first]) != std::string_view::npos;
}

/// Why the element can't be built, or nothing.
Result<void> check(const XmlElement& element) {
    const std::string name = element.name();
    const auto children = element.children();
    if (!holders().contains(name) && !audioElements().contains(name)) {
        return Failure{"The audio graph has an unknown element: " + name};
    }
    if (name == kAdapter && children.size() != 1) {
        return Failure{"An adapter in the audio graph holds exactly one element"};
    }
    if (!holders().contains(name) && !children.empty()) {
        return Failure{name + " in the audio graph can't hold others"};
    }
    for (const XmlElement& child : children) {
        if (auto checked = check(child); !checked) return checked;
    }
    return {};
}

}  // namespace

AGItem::AGItem(AudioGraph& graph, const XmlElement& element)
    : name(element.name()),
      m_graph(graph),
      m_id(element.attribute("id").value_or("")),
      m_disabled(isYes(element.attribute("disabled"))),
      m_autoChooseAnother(isYes(element.attribute("autoChooseAnotherWhenActiveOneBecomeInactive"))),
      m_invertOutput(isYes(element.attribute("invertOutput"))) {
    for (const XmlElement& child : element.children()) {
        m_children.push_back(std::make_unique<AGItem>(graph, child));
    }
}

AudioProcessor* AGItem::createAndSetupAudioProcessor() {
    // In place before the setup, which reads the type of the processor from m_processor.
    m_processor = createAudioProcessor();
    setupAudioProcessor();
    return m_processor.get();
}

std::unique_ptr<AudioProcessor> AGItem::createAudioProcessor() const {
    if (const auto holder = holders().find(name); holder != holders().end()) {
        return holder->second();
    }
    // The check has made sure that the name is there, so the brackets find an entry; its factory
    // may still be null.
    const ProcessorFactory& create = audioElements()[name];
    if (!create) return make<PassThrough>();
    return std::unique_ptr<AudioProcessor>(create());
}

void AGItem::setupAudioProcessor() {
    if (auto* adapter = dynamic_cast<CMonoToMultiAudioProcessorAdapter*>(m_processor.get())) {
        // front() needs the one child that check() demands. It is made and entered before the
        // adapter, so for an id they share the adapter wins.
        adapter->setInnerAudioProcessor(m_children.front()->createAndSetupAudioProcessor());
        adapter->invertOutput = m_invertOutput;
        return enterAndSwitch();
    }
    enterAndSwitch();
    setupChildren();
}

/// They arrive switched on or off: the last one that is on wins in an exclusive group.
void AGItem::setupChildren() {
    auto* group = dynamic_cast<AudioProcessorGroup*>(m_processor.get());
    if (!group) return;
    for (const auto& child : m_children) {
        AudioProcessor* processor = child->createAndSetupAudioProcessor();
        // At the end each time, which keeps the order of the XML.
        group->Insert(static_cast<int>(group->items().size()), processor);
    }
    if (auto* exclusive = dynamic_cast<ExclusiveAudioProcessorGroup*>(group)) {
        exclusive->autoChooseAnotherWhenActiveOneBecomeInactive = m_autoChooseAnother;
    }
}

void AGItem::enterAndSwitch() {
    // A PassThrough gets no id, so audioProcessorOfId() doesn't find it. Where an id occurs twice,
    // the item entered last is found: in a group, the child rather than the group.
    const bool absent = dynamic_cast<PassThrough*>(m_processor.get());
    if (!m_id.empty() && !absent) m_graph.m_ids[m_id] = m_processor.get();
    m_disabled ? m_processor->Deactivate() : m_processor->Activate();
}

Result<std::unique_ptr<AudioGraph>> AudioGraph::graphFromXmlDocPath(
    const std::filesystem::path& file) {
    constexpr std::uintmax_t kLargest = 1 << 20;
    const auto text = readWhole(file, kLargest);
    if (!text) return Failure{text.error()};
    const auto document = XmlDocument::parse(*text);
    if (!document) return Failure{document.error()};
    return graphFromXml(document->root());
}

Result<std::unique_ptr<AudioGraph>> AudioGraph::graphFromXml(const XmlElement& root) {
    // Before any item exists, since a constructor has no result in which to give a reason.
    if (const auto checked = check(root); !checked) return Failure{checked.error()};
    auto graph = std::make_unique<AudioGraph>();
    // The items keep a reference to the graph, which lives on the heap from the start: returning
    // the pointer doesn't move it.
    graph->m_root = std::make_unique<AGItem>(*graph, root);
    return graph;
}

AudioProcessor* AudioGraph::audioProcessorOfId(const std::string& id) const {
    // Null also for an id in the XML whose processor hasn't been made yet.
    const auto found = m_ids.find(id);
    return found == m_ids.end() ? nullptr : found->second;
}
