#pragma once

#include <functional>
#include <map>

#include "platform/services/xml.h"

// Fills one XML document from another by a table. The table lists the elements to add, separated by blanks:
//
//   TUTAR                          gets the text of the source's child TUTAR
//   meblag=TUTAR                   gets the text of another child; "A/B" is a path, "/A/B" one from the root
//   GUID=    paraBirimi='TRL       stays empty; gets a fixed text
//   UNVAN:25    SUBE:2-4           gets the first 25 letters; the letters 2 to 4
//   TARIH:dateOut:6                gets a converted text; the steps run from left to right
//
// dateOut converts a date to eight digits, and dateIn converts it back. pointOut writes a number with a decimal point,
// and pointIn converts it back. A missing source raises EXmlError.
class PacketMapper {
public:
    using Conversions = std::map<QString, std::function<QString(const QString&)>>;
    explicit PacketMapper(XmlElement root, Conversions ownConversions = {});

    XmlElement ElementAt(QStringView path) const { return ElementAt(root_, path); }
    XmlElement ElementAt(const XmlElement& from, QStringView path) const;
    std::vector<XmlElement> AllElements(QStringView name) const { return root_.Descendants(name); }

    // Both return `into`. With Copy, an element that keeps its name also keeps its attributes and children.
    XmlElement Fill(const XmlElement& into, const XmlElement& from, const QString& table) const;
    XmlElement Copy(const XmlElement& into, const XmlElement& from, const QString& table) const;
    // Both add an element `name` to `into` for each source.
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

// Puts the letter before each name in the table: "CEKNO CEKVADE:dateIn" becomes "KCEKNO KCEKVADE:dateIn".
QString WithNamePrefix(QChar letter, const QString& table);

// An answer packet that reports success, and its element for the content.
struct AnswerPacket {
    AnswerPacket(QStringView sourceExp, QStringView container, bool withIban);

    XmlDocument document;
    XmlElement content;
};

// Converts the answer to an EFT query, a list of banks with their branches. `branchesOf` returns a bank's branches,
// since each service names their elements differently.
QString ConvertEFTAnswer(const std::vector<XmlElement>& banks,
                         const std::function<std::vector<XmlElement>(const XmlElement&)>& branchesOf);
