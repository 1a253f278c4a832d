#pragma once

#include <QByteArray>
#include <memory>
#include <vector>

#include "platform/runtime/exceptions.h"

namespace pugi {
class xml_document;
class xml_node;
struct xml_node_struct;
}  // namespace pugi

EXCEPTION_CLASS(EXmlError, Exception);

// Points at an element, and keeps its document alive. Elements and attributes stay in the order in which they were
// added: offices compare that.
class XmlElement {
public:
    XmlElement() = default;
    // False for one that was not found. Its name, text and attributes are empty, and it has no children.
    explicit operator bool() const { return node_; }

    QString Name() const;
    QString Text() const;
    QString Attribute(QStringView name) const;  // empty when it has none

    XmlElement Find(QStringView name) const;   // the first child of that name, if any
    XmlElement Child(QStringView name) const;  // the same, but raises EXmlError without one
    std::vector<XmlElement> Children(QStringView name = {}) const;
    std::vector<XmlElement> Descendants(QStringView name) const;

    // Control characters, which no reader takes, become blanks. These two answer with this element,
    XmlElement SetText(QStringView text) const;
    XmlElement SetAttribute(QStringView name, QStringView value) const;
    // and these with the new child.
    XmlElement Add(QStringView name, QStringView text = {}) const;
    XmlElement Insert(int index, QStringView name) const;
    XmlElement AddCopy(const XmlElement& other) const;  // also of another document

    QString ToText() const;  // with all below it, in one line

private:
    friend class XmlDocument;

    XmlElement(std::shared_ptr<pugi::xml_document> document, pugi::xml_node node);
    pugi::xml_node Node() const;
    pugi::xml_node RequireNode() const;

    std::shared_ptr<pugi::xml_document> document_;
    pugi::xml_node_struct* node_ = nullptr;
};

// A new document starts as its least text, whose declaration is written again letter by letter and names the encoding
// of the file: UTF-8 (also when it names none), windows-1254 or ISO-8859-9.
//
//   const auto list = XmlDocument::Parse(uR"(<?xml version="1.0" encoding="ISO-8859-9"?><LISTE/>)"_s);
//   list.Root().Add(u"KISI").SetAttribute(u"AD", name);
//   list.Save(path);
//
// Nothing outside the text is ever read for it, whatever its document type asks for.
class XmlDocument {
public:
    enum Layout { Indented, OneLine };

    // Both raise EXmlError that says where the text is broken.
    static XmlDocument Parse(const QString& text);
    static XmlDocument Load(const QString& path);

    XmlElement Root() const;

    QString ToText(Layout layout = OneLine) const;
    // A character that the encoding lacks is written by its number.
    QByteArray ToBytes(Layout layout = Indented) const;
    void Save(const QString& path, Layout layout = Indented) const;  // whole or not at all

private:
    XmlDocument() = default;

    std::shared_ptr<pugi::xml_document> document_;
    QString declaration_;
};
