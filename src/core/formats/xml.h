#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Result.h"

struct _xmlDoc;
struct _xmlNode;

/// An element inside an XmlDocument, which outlives it. May be none: then it has nothing in it.
class XmlElement {
public:
    XmlElement() = default;
    explicit XmlElement(_xmlNode* node) : m_node(node) {}
    explicit operator bool() const { return m_node != nullptr; }

    std::string name() const;
    std::string text() const;
    std::optional<std::string> attribute(const char* name) const;
    /// "true", "yes" and "1" in any letter case; all else is false.
    bool isTrue(const char* attributeName) const;

    /// The first element of that name inside this one.
    XmlElement child(const char* name) const;
    /// All elements inside this one, in their order.
    std::vector<XmlElement> children() const;

    /// Replaces the attribute or adds it behind the others. Characters that XML can't hold go.
    XmlElement& set(const char* attributeName, std::string_view value);
    void removeAttribute(const char* name);
    XmlElement add(const char* name);
    /// Takes it out of its document, with all that is in it. Afterwards it is none.
    void remove();
    /// A copy of an element of any document, with all that is in it, as this one's child number
    /// `place`, or as its last.
    void insertCopy(std::size_t place, const XmlElement& element);

private:
    _xmlNode* m_node = nullptr;
};

/// An XML document as a tree (DOM). Rewriting it keeps all that nobody touched.
class XmlDocument {
public:
    /// A new document with an empty root.
    explicit XmlDocument(const char* rootName);
    /// The encoding is the one that the text declares. A text with a document type is refused: its
    /// entities can make gigabytes of a small file.
    static Result<XmlDocument> parse(std::string_view text);

    XmlElement root() const;
    /// Indented UTF-8.
    std::string text() const;

private:
    struct Free {
        void operator()(_xmlDoc* document) const;
    };
    explicit XmlDocument(_xmlDoc* document) : m_document(document) {}

    std::unique_ptr<_xmlDoc, Free> m_document;
};
