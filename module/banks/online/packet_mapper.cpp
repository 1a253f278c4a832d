/*
 * Interprets the small rule tables that turn one XML document into another. Fill and Copy both run
 * Apply, which splits a table into rules, finds each source with ElementAt and passes its text
 * through ConvertText. The functions at the end build answer packets on top of this.
 */
#include "module/banks/online/packet_mapper.h"

#include "module/banks/online/bank_online_business_logic.h"
#include "platform/runtime/number_text.h"

PacketMapper::PacketMapper(XmlElement root, Conversions ownConversions)
    : root_(std::move(root)), conversions_(std::move(ownConversions)) {
    // insert keeps existing keys, so a caller's own conversion wins over a built-in one of the
    // same name.
    conversions_.insert({{u"dateOut"_s, BankOnlineBusinessLogic::sentDateFormat},
                         {u"dateIn"_s, BankOnlineBusinessLogic::getDateFormat},
                         {u"pointOut"_s, BankOnlineBusinessLogic::GetDotDoubleFormat},
                         {u"pointIn"_s, [](const QString& text) {
                              return text.trimmed().replace(u'.', ProcessFormat().decimalSeparator);
                          }}});
}

// Goes down child by child. The root's own name is not part of a path, and an empty path returns
// the starting element.
XmlElement PacketMapper::ElementAt(const XmlElement& from, QStringView path) const {
    XmlElement element = path.startsWith(u'/') ? root_ : from;
    for (const QStringView name : path.split(u'/', Qt::SkipEmptyParts)) element = element.Child(name);
    return element;
}

QString PacketMapper::ConvertText(QString text, const QStringList& steps) const {
    for (const QString& step : steps) {
        // A step that starts with a digit cuts the text; any other must be a known conversion,
        // since at() throws for an unknown name.
        if (!step.front().isDigit()) {
            text = conversions_.at(step)(text);
            continue;
        }
        // "25" gives first = 1 and mid(0, 25); "2-4" gives first = 2 and mid(1, 3). A shorter text
        // is returned as far as it goes.
        const int first = step.contains(u'-') ? step.section(u'-', 0, 0).toInt() : 1;
        text = text.mid(first - 1, step.section(u'-', -1).toInt() - first + 1);
    }
    return text;
}

XmlElement PacketMapper::Apply(const XmlElement& into, const XmlElement& from, const QString& table,
                               bool copies) const {
    for (const QString& rule : table.split(u' ', Qt::SkipEmptyParts)) {
        QStringList steps = rule.split(u':');
        const QString names = steps.takeFirst();
        // Without "=", both sections return the whole name, so target and source are equal.
        const QString target = names.section(u'=', 0, 0), source = names.section(u'=', -1);
        if (source.isEmpty() || source.startsWith(u'\'')) {
            // mid(1) drops the quote: "'TRL" gives TRL, and an empty source stays empty. A fixed
            // text cannot contain a blank or a colon, as these were split off before.
            into.Add(target, source.mid(1));
        } else if (const XmlElement found = ElementAt(from, source); copies && source == target) {
            // Copies the element whole and replaces its text only if there are steps. A renamed
            // element takes the branch below and gets just the text.
            const XmlElement copy = into.AddCopy(found);
            if (!steps.isEmpty()) copy.SetText(ConvertText(found.Text(), steps));
        } else {
            into.Add(target, ConvertText(found.Text(), steps));
        }
    }
    return into;
}

XmlElement PacketMapper::Fill(const XmlElement& into, const XmlElement& from, const QString& table) const {
    return Apply(into, from, table, false);
}

XmlElement PacketMapper::Copy(const XmlElement& into, const XmlElement& from, const QString& table) const {
    return Apply(into, from, table, true);
}

void PacketMapper::FillEach(const XmlElement& into, QStringView name, const std::vector<XmlElement>& sources,
                            const QString& table) const {
    for (const XmlElement& source : sources) Fill(into.Add(name), source, table);
}

void PacketMapper::CopyEach(const XmlElement& into, QStringView name, const std::vector<XmlElement>& sources,
                            const QString& table) const {
    for (const XmlElement& source : sources) Copy(into.Add(name), source, table);
}

// Only the start of each rule changes, so with K the rule "A=B" becomes "KA=B" and still reads B.
// Names must be separated by single blanks.
QString WithNamePrefix(QChar letter, const QString& table) {
    return letter + QString(table).replace(u' ', u" "_s + letter);
}

AnswerPacket::AnswerPacket(QStringView sourceExp, QStringView container, bool withIban)
    : document(XmlDocument::Parse(uR"(<?xml version="1.0" encoding="windows-1254"?><ZELBANKPACKET/>)"_s)) {
    const XmlElement root = document.Root();
    if (withIban) root.SetAttribute(u"IBAN", u"1");
    root.Add(u"errType", u"errNone");
    root.Add(u"sourceExp", sourceExp);
    content = root.Add(container);
}

QString ConvertEFTAnswer(const std::vector<XmlElement>& banks,
                         const std::function<std::vector<XmlElement>(const XmlElement&)>& branchesOf) {
    const AnswerPacket answer(u"EFTSorgu", u"EFTBANKALAR", false);
    for (const XmlElement& bank : banks) {
        const PacketMapper in(bank);
        const XmlElement made = in.Fill(answer.content.Add(u"BANKA"), bank, u"BANKAKODU BANKAADI"_s);
        const std::vector<XmlElement> branches = branchesOf(bank);
        // A bank without branches gets no SUBELER element at all. Below, ILADI is read with Find
        // and not by the table, where a missing source raises an error.
        if (branches.empty()) continue;
        const XmlElement list = made.Add(u"SUBELER");
        for (const XmlElement& branch : branches)
            in.Fill(list.Add(u"SUBE"), branch, u"KODU=SUBEKODU ADI=SUBEADI ILKODU=SUBEILKODU"_s)
                .Add(u"ILADI", branch.Find(u"SUBEILADI").Text());
    }
    return answer.document.ToText();
}
