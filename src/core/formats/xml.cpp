#include "core/formats/xml.h"

#include <libxml/parser.h>
#include <libxml/tree.h>
#include <strings.h>

#include <climits>

#include "core/Free.h"
#include "core/text/formatWide.h"

namespace {

const xmlChar* toXml(const char* text) { return reinterpret_cast<const xmlChar*>(text); }

std::string takeText(xmlChar* text) {
    const std::string taken = text ? reinterpret_cast<const char*>(text) : "";
    xmlFree(text);
    return taken;
}

/// A text that every reader of XML accepts: a name with a control character in it would make the
/// whole file unreadable.
std::string valid(std::string_view text) {
    std::wstring wide = fromUtf8(text);
    std::erase_if(wide, [](wchar_t c) {
        return (c < 0x20 && c != '\t' && c != '\n' && c != '\r') || c == 0xFFFE || c == 0xFFFF;
    });
    return toUtf8(wide);
}

/// Called where a document type begins, before anything that it declares is read.
void refuseDocumentType(void* context, const xmlChar*, const xmlChar*, const xmlChar*) {
    auto* const parser = static_cast<xmlParserCtxt*>(context);
    *static_cast<bool*>(parser->_private) = true;
    parser->wellFormed = 0;
    xmlStopParser(parser);
}

}  // namespace

std::string XmlElement::name() const {
    return m_node ? reinterpret_cast<const char*>(m_node->name) : "";
}

std::string XmlElement::text() const { return m_node ? takeText(xmlNodeGetContent(m_node)) : ""; }

std::optional<std::string> XmlElement::attribute(const char* name) const {
    if (!m_node || !xmlHasProp(m_node, toXml(name))) return std::nullopt;
    return takeText(xmlGetProp(m_node, toXml(name)));
}

bool XmlElement::isTrue(const char* attributeName) const {
    const std::string value = attribute(attributeName).value_or("");
    const auto is = [&](const char* word) { return strcasecmp(value.c_str(), word) == 0; };
    return is("true") || is("yes") || is("1");
}

XmlElement XmlElement::child(const char* name) const {
    for (const XmlElement& one : children()) {
        if (one.name() == name) return one;
    }
    return {};
}

std::vector<XmlElement> XmlElement::children() const {
    std::vector<XmlElement> all;
    for (xmlNode* one = m_node ? xmlFirstElementChild(m_node) : nullptr; one;
         one = xmlNextElementSibling(one)) {
        all.emplace_back(one);
    }
    return all;
}

XmlElement& XmlElement::set(const char* attributeName, std::string_view value) {
    xmlSetProp(m_node, toXml(attributeName), toXml(valid(value).c_str()));
    return *this;
}

void XmlElement::removeAttribute(const char* name) { xmlUnsetProp(m_node, toXml(name)); }

void XmlElement::remove() {
    xmlUnlinkNode(m_node);
    xmlFreeNode(m_node);
    m_node = nullptr;
}

XmlElement XmlElement::add(const char* name) {
    return XmlElement(xmlNewChild(m_node, nullptr, toXml(name), nullptr));
}

void XmlElement::insertCopy(std::size_t place, const XmlElement& element) {
    const std::vector<XmlElement> all = children();
    xmlNode* copy = xmlDocCopyNode(element.m_node, m_node->doc, 1);
    place < all.size() ? xmlAddPrevSibling(all[place].m_node, copy) : xmlAddChild(m_node, copy);
}

void XmlDocument::Free::operator()(_xmlDoc* document) const { xmlFreeDoc(document); }

XmlDocument::XmlDocument(const char* rootName) : m_document(xmlNewDoc(toXml("1.0"))) {
    xmlDocSetRootElement(m_document.get(), xmlNewNode(nullptr, toXml(rootName)));
}

Result<XmlDocument> XmlDocument::parse(std::string_view text) {
    constexpr int kOptions =
        XML_PARSE_NOBLANKS | XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING;
    if (text.size() > INT_MAX) return Failure{"The XML text is too long"};
    const std::unique_ptr<xmlParserCtxt, ::Free<xmlFreeParserCtxt>> parser(xmlNewParserCtxt());
    if (!parser) return Failure{"There is no memory for the XML text"};
    bool hasDocumentType = false;
    parser->_private = &hasDocumentType;
    parser->sax->internalSubset = refuseDocumentType;
    XmlDocument document(xmlCtxtReadMemory(parser.get(), text.data(), static_cast<int>(text.size()),
                                           nullptr, nullptr, kOptions));
    if (hasDocumentType) return Failure{"XML with a document type isn't read"};
    if (document.m_document) return document;
    const xmlError* error = xmlCtxtGetLastError(parser.get());
    std::string reason = error && error->message ? error->message : "No XML";
    return Failure{reason.substr(0, reason.find('\n'))};
}

XmlElement XmlDocument::root() const { return XmlElement(xmlDocGetRootElement(m_document.get())); }

std::string XmlDocument::text() const {
    xmlChar* text = nullptr;
    int size = 0;
    xmlDocDumpFormatMemoryEnc(m_document.get(), &text, &size, "UTF-8", 1);
    return takeText(text);
}
