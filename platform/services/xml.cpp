/*
 * Reads, changes and writes XML with pugixml, and converts between the UTF-8 that it works on and
 * the encoding that a document declares. Load decodes the bytes for Parse, which keeps the
 * declaration apart from the tree because printing starts at the root element. ToBytes reads the
 * encoding from that declaration again. Each element shares ownership of its document, so it may
 * outlive the XmlDocument. A null node stands for an element that wasn't found: reading it gives
 * empty results, changing it raises EXmlError.
 */
#include "platform/services/xml.h"

#include <QRegularExpression>
#include <QStringDecoder>
#include <optional>
#include <pugixml.hpp>
#include <sstream>

#include "platform/runtime/code_page.h"
#include "platform/services/whole_file.h"

namespace {

QByteArray WithoutControlCharacters(QStringView text) {
    QByteArray bytes = text.toUtf8();
    // The cast is needed where char is signed: there the bytes of a letter such as Ş (C5 9E) are
    // negative and would become blanks.
    for (char& c : bytes)
        if (uchar(c) < ' ' && c != '\t' && c != '\r' && c != '\n') c = ' ';
    return bytes;
}

// Drops blanks before the declaration. The result is empty when there is none, which CodePageOf
// takes as UTF-8.
QString DeclarationOf(const QString& text) {
    static const QRegularExpression declaration(uR"(^\s*(<\?xml\s[^>]*\?>))"_s);
    return declaration.match(text).captured(1);
}

// Returns the code page that the declaration names, or nothing for UTF-8.
std::optional<CodePage> CodePageOf(const QString& declaration) {
    static const QRegularExpression encoding(uR"(encoding\s*=\s*["']([^"']*))"_s);
    const QString name = encoding.match(declaration).captured(1);
    if (name.isEmpty() || SameName(name, u"UTF-8")) return std::nullopt;
    if (SameName(name, u"windows-1254")) return CodePage::Windows1254;
    if (SameName(name, u"ISO-8859-9")) return CodePage::Iso8859_9;
    throw EXmlError(u"Belgenin harf kodlaması desteklenmiyor. Sistem yöneticinize başvurunuz: "_s + name);
}

// A byte order mark takes precedence over the declaration. Without one, the first 200 bytes are
// read as Latin-1, which accepts every byte, so the declaration can be searched before the
// encoding is known. It must end within these bytes to be found.
QString DecodeDocument(const QByteArray& bytes) {
    const auto marked = QStringConverter::encodingForData(bytes);
    if (!marked)
        if (const auto page = CodePageOf(DeclarationOf(QString::fromLatin1(bytes.left(200)))))
            return Decode(bytes, *page);
    QStringDecoder decode(marked.value_or(QStringConverter::Utf8));
    // The call only prepares the decoding, and the conversion to QString runs it. So hasError()
    // tells nothing before this line.
    const QString text = decode(bytes);
    if (decode.hasError()) throw EXmlError(u"Belge okunamadı, çünkü harfleri bozuk. Sistem yöneticinize başvurunuz."_s);
    return text;
}

QByteArray EncodeDocument(const QString& text, CodePage page) {
    const QByteArray plain = Encode(text, page);  // a byte for each character
    // UTF-32, because a character beyond U+FFFF takes two places in a QString but one byte in
    // `plain`, and the loop needs the same index for both.
    const QList<uint> characters = text.toUcs4();
    QByteArray bytes;
    bytes.reserve(plain.size());
    for (qsizetype i = 0; i < plain.size(); ++i) {
        // Encode also puts a question mark for a character that the page lacks, so the original
        // decides. For "€?" in ISO-8859-9, both bytes are '?': the first comes from 8364 and
        // becomes &#8364;, the second is a real one and stays.
        if (plain[i] == '?' && characters[i] != '?')
            bytes += "&#" + QByteArray::number(characters[i]) + ';';
        else
            bytes += plain[i];
    }
    return bytes;
}

QString PrintNode(pugi::xml_node node, unsigned format) {
    std::ostringstream text;
    node.print(text, "  ", format, pugi::encoding_utf8);
    return QString::fromStdString(text.str());
}

}  // namespace

// Keeps only the raw pointer, so that xml.h can do with forward declarations of the pugixml types.
// Node() wraps it again.
XmlElement::XmlElement(std::shared_ptr<pugi::xml_document> document, pugi::xml_node node)
    : document_(std::move(document)), node_(node.internal_object()) {}

pugi::xml_node XmlElement::Node() const { return pugi::xml_node(node_); }

// Every change goes through this check first, because pugixml silently ignores changes to a null
// node and the data would be missing from the document.
pugi::xml_node XmlElement::RequireNode() const {
    if (!node_) throw EXmlError(u"Belge yazılamadı. Sistem yöneticinize başvurunuz (XML belgesinde olmayan öğe)."_s);
    return Node();
}

QString XmlElement::Name() const { return QString::fromUtf8(Node().name()); }

QString XmlElement::Text() const {
    QByteArray text;
    // Text may be split into plain and CDATA parts: 1<![CDATA[<]]> gives "1<". Child elements have
    // no value of their own, so their text isn't included.
    for (const pugi::xml_node part : Node().children()) text += part.value();
    return QString::fromUtf8(text);
}

QString XmlElement::Attribute(QStringView name) const {
    return QString::fromUtf8(Node().attribute(name.toUtf8().constData()).value());
}

// On an element that wasn't found this gives another such element, so calls can be chained and
// checked once at the end.
XmlElement XmlElement::Find(QStringView name) const { return {document_, Node().child(name.toUtf8().constData())}; }

XmlElement XmlElement::Child(QStringView name) const {
    if (XmlElement child = Find(name)) return child;
    throw EXmlError(u"Belge eksik, sistem yöneticinize başvurunuz: %1 bölümünde %2 yok."_s.arg(Name(), name));
}

// An empty name selects all child elements. Text and other nodes are left out, so Insert can count
// by elements.
std::vector<XmlElement> XmlElement::Children(QStringView name) const {
    const QByteArray wanted = name.toUtf8();
    std::vector<XmlElement> children;
    for (const pugi::xml_node child : Node().children())
        if (child.type() == pugi::node_element && (wanted.isEmpty() || wanted == child.name()))
            children.push_back({document_, child});
    return children;
}

std::vector<XmlElement> XmlElement::Descendants(QStringView name) const {
    const QByteArray wanted = name.toUtf8();
    std::vector<XmlElement> found;
    Node().find_node([&](pugi::xml_node below) {
        if (below.type() == pugi::node_element && wanted == below.name()) found.push_back({document_, below});
        // True would end the search at the first match. False leads it through all levels below
        // this element, in document order.
        return false;
    });
    return found;
}

XmlElement XmlElement::SetText(QStringView text) const {
    RequireNode().text().set(WithoutControlCharacters(text).constData());
    return *this;
}

XmlElement XmlElement::SetAttribute(QStringView name, QStringView value) const {
    const QByteArray key = name.toUtf8();
    pugi::xml_attribute attribute = RequireNode().attribute(key.constData());
    // An existing attribute is reused and so keeps its place. Node() needs no check here, as
    // RequireNode() has just passed.
    if (!attribute) attribute = Node().append_attribute(key.constData());
    attribute.set_value(WithoutControlCharacters(value).constData());
    return *this;
}

XmlElement XmlElement::Add(QStringView name, QStringView text) const {
    const XmlElement child(document_, RequireNode().append_child(name.toUtf8().constData()));
    // Without a text no text node is created, so the element is printed as an empty tag.
    return text.isEmpty() ? child : child.SetText(text);
}

XmlElement XmlElement::Insert(int index, QStringView name) const {
    const std::vector<XmlElement> children = Children();
    // An index outside the children appends instead. An element that wasn't found has no children,
    // so it also ends up in Add, which raises the error.
    if (index < 0 || size_t(index) >= children.size()) return Add(name);
    return {document_, Node().insert_child_before(name.toUtf8().constData(), children[size_t(index)].Node())};
}

XmlElement XmlElement::AddCopy(const XmlElement& other) const {
    // Copies the whole subtree. If `other` wasn't found, nothing is added and the result is false.
    return {document_, RequireNode().append_copy(other.Node())};
}

QString XmlElement::ToText() const { return PrintNode(Node(), pugi::format_raw); }

XmlDocument XmlDocument::Parse(const QString& text) {
    XmlDocument parsed;
    parsed.document_ = std::make_shared<pugi::xml_document>();
    parsed.declaration_ = DeclarationOf(text);
    // The buffer is UTF-8 whatever the declaration names, so the encoding is passed explicitly
    // below instead of being detected.
    const QByteArray bytes = text.toUtf8();
    const pugi::xml_parse_result result = parsed.document_->load_buffer(bytes.constData(), size_t(bytes.size()),
                                                                        pugi::parse_default, pugi::encoding_utf8);
    if (!result)
        throw EXmlError(u"Belge okunamadı, çünkü %1. satırı bozuk. Sistem yöneticinize başvurunuz."_s.arg(
            bytes.left(result.offset).count('\n') + 1));
    return parsed;
}

XmlDocument XmlDocument::Load(const QString& path) { return Parse(DecodeDocument(ReadWholeFile(path))); }

// pugixml reports a text without any element as an error, so a parsed document has a root.
XmlElement XmlDocument::Root() const { return {document_, document_->document_element()}; }

QString XmlDocument::ToText(Layout layout) const {
    if (layout == OneLine) return declaration_ + Root().ToText();
    const QString head = declaration_.isEmpty() ? QString() : declaration_ + u'\n';
    // Carriage returns are removed first, otherwise a \r\n inside the declaration would become
    // \r\r\n.
    return QString(head + PrintNode(Root().Node(), pugi::format_indent)).remove(u'\r').replace(u'\n', u"\r\n"_s);
}

QByteArray XmlDocument::ToBytes(Layout layout) const {
    // Parse accepts a declaration with an unsupported encoding. The error is raised here, before
    // Save touches the file.
    const std::optional<CodePage> page = CodePageOf(declaration_);
    return page ? EncodeDocument(ToText(layout), *page) : ToText(layout).toUtf8();
}

void XmlDocument::Save(const QString& path, Layout layout) const { WriteWholeFile(path, ToBytes(layout)); }
