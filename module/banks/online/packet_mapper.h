#pragma once

#include <functional>
#include <map>

#include "platform/services/xml.h"

// Fills one XML document from another by tables. A table names the elements to make, in their order and parted by
// blanks:
//
//   TUTAR                          with the text of the source's child of that name
//   meblag=TUTAR                   of another child; "A/B" is a path, "/A/B" one from the root
//   GUID=    paraBirimi='TRL       empty; a fixed text
//   UNVAN:25    SUBE:2-4           its first 25 letters; the letters 2 to 4
//   TARIH:dateOut:6                conversions, from left to right
//
// dateOut and dateIn lead to and from eight digits; pointOut and pointIn to and from a number with a decimal point.
// A source that is missing raises EXmlError.
class PacketMapper {
public:
    using Conversions = std::map<QString, std::function<QString(const QString&)>>;
    explicit PacketMapper(XmlElement root, Conversions ownConversions = {});

    XmlElement ElementAt(QStringView path) const { return ElementAt(root_, path); }
    XmlElement ElementAt(const XmlElement& from, QStringView path) const;
    std::vector<XmlElement> AllElements(QStringView name) const { return root_.Descendants(name); }

    // Each gives `into`. Copied elements keep their attributes and children.
    XmlElement Fill(const XmlElement& into, const XmlElement& from, const QString& table) const;
    XmlElement Copy(const XmlElement& into, const XmlElement& from, const QString& table) const;
    // An element of that name for each source.
    void FillEach(const XmlElement& into, QStringView name, const std::vector<XmlElement>& sources,
                  const QString& table) const;
    void CopyEach(const XmlElement& into, QStringView name, const std::vector<XmlElement>& sources,
                  const QString& table) const;

private:
    XmlElement Apply(const XmlElement& into, const XmlElement& from, const QString& table, bool copies) const;
    QString ConvertText(QString text, const QStringList& steps) const;

    XmlElement root_;
    Conversions conversions_;
};

// The table with the letter before each of its names: "CEKNO CEKVADE:dateIn" becomes "KCEKNO KCEKVADE:dateIn".
QString WithNamePrefix(QChar letter, const QString& table);

// A packet that says that all went well, and its element for the answer's content.
struct AnswerPacket {
    AnswerPacket(QStringView sourceExp, QStringView container, bool withIban);

    XmlDocument document;
    XmlElement content;
};

// The banks and branches of an EFT query. Each bank names the element of a branch in its own way.
QString ConvertEFTAnswer(const std::vector<XmlElement>& banks,
                         const std::function<std::vector<XmlElement>(const XmlElement&)>& branchesOf);
