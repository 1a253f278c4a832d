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

// Refers to an element and keeps its document in memory. Elements and attributes stay in the order in which they were
// added, because authorities check that order.
class XmlElement {
public:
    XmlElement() = default;
    // False when the element was not found. Then its name, text and attributes are empty, and it has no children.
    explicit operator bool() const { return node_; }

    QString Name() const;
    QString Text() const;
    QString Attribute(QStringView name) const;  // empty when there is no such attribute

    XmlElement Find(QStringView name) const;   // the first child of that name, if any
    XmlElement Child(QStringView name) const;  // raises EXmlError when there is no such child
    std::vector<XmlElement> Children(QStringView name = {}) const;
    std::vector<XmlElement> Descendants(QStringView name) const;

    // Control characters, which are not allowed in XML, become blanks. SetText and SetAttribute return this element.
    XmlElement SetText(QStringView text) const;
    XmlElement SetAttribute(QStringView name, QStringView value) const;
    // These three return the new child.
    XmlElement Add(QStringView name, QStringView text = {}) const;
    XmlElement Insert(int index, QStringView name) const;
    XmlElement AddCopy(const XmlElement& other) const;  // `other` may belong to another document

    QString ToText() const;  // the element with everything in it, in one line

private:
    friend class XmlDocument;

    XmlElement(std::shared_ptr<pugi::xml_document> document, pugi::xml_node node);
    pugi::xml_node Node() const;
    pugi::xml_node RequireNode() const;

    std::shared_ptr<pugi::xml_document> document_;
    pugi::xml_node_struct* node_ = nullptr;
};

// To create a new document, parse its declaration and an empty root element. The declaration is saved exactly as it was
// parsed, and names the encoding of the file: UTF-8 (also when it names none), windows-1254 or ISO-8859-9.
//   const auto list = XmlDocument::Parse(uR"(<?xml version="1.0" encoding="ISO-8859-9"?><LISTE/>)"_s);
//   list.Root().Add(u"KISI").SetAttribute(u"AD", name);
//   list.Save(path);
// The parser never reads other files, even if the document type refers to them.
class XmlDocument {
public:
    enum Layout { Indented, OneLine };

    // Both raise EXmlError, which names the line where the text is broken.
    static XmlDocument Parse(const QString& text);
    static XmlDocument Load(const QString& path);

    XmlElement Root() const;

    QString ToText(Layout layout = OneLine) const;
    // A character that the encoding lacks is written as its number, for example &#8364;.
    QByteArray ToBytes(Layout layout = Indented) const;
    void Save(const QString& path, Layout layout = Indented) const;  // replaces the file completely or not at all

private:
    XmlDocument() = default;

    std::shared_ptr<pugi::xml_document> document_;
    QString declaration_;
};
