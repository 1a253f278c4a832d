#include "platform/script/intrinsics.h"

#include <unordered_map>

#include "platform/script/script_token.h"

QString ScriptArguments::Text(int index, const QString& otherwise) const {
    return Has(index) ? ToScriptText((*this)[index]) : otherwise;
}

int ScriptArguments::Long(int index, int otherwise) const { return Has(index) ? ToLong((*this)[index]) : otherwise; }

bool ScriptArguments::Flag(int index, bool otherwise) const {
    return Has(index) ? ToBoolean((*this)[index]).Whole() != 0 : otherwise;
}

bool ScriptArguments::IgnoresCase(int index) const {
    const int comparison = Long(index);
    if (comparison < 0 || comparison > 2) RaiseFault(ScriptFault::InvalidCall);
    return comparison != 0;
}

namespace {

const std::unordered_map<QString, const Intrinsic*>& AllIntrinsics() {
    static const auto functions = [] {
        std::unordered_map<QString, const Intrinsic*> all;
        for (const IntrinsicList list : {ConversionIntrinsics(), MathIntrinsics(), TextIntrinsics(), ByteIntrinsics(),
                                         DateIntrinsics(), FormatIntrinsics(), ArrayIntrinsics(), ServiceIntrinsics()})
            for (const Intrinsic& intrinsic : list) all.emplace(FoldName(intrinsic.name), &intrinsic);
        return all;
    }();
    return functions;
}

}  // namespace

const Intrinsic* FindIntrinsic(const QString& name) {
    const auto found = AllIntrinsics().find(name);
    return found == AllIntrinsics().end() ? nullptr : found->second;
}

QStringList IntrinsicNames() {
    QStringList names;
    for (const auto& [folded, intrinsic] : AllIntrinsics()) names.append(intrinsic->name);
    names.sort();
    return names;
}

const Variant* FindIntrinsicConstant(const QString& name) {
    static const auto constants = [] {
        std::unordered_map<QString, Variant> all = {
            {u"vbCr"_s, u"\r"_s},           {u"vbLf"_s, u"\n"_s},
            {u"vbCrLf"_s, u"\r\n"_s},       {u"vbNewLine"_s, u"\r\n"_s},
            {u"vbTab"_s, u"\t"_s},          {u"vbVerticalTab"_s, u"\v"_s},
            {u"vbFormFeed"_s, u"\f"_s},     {u"vbNullChar"_s, QString(QChar(u'\0'))},
            {u"vbNullString"_s, QString()},
        };
        const std::pair<const char16_t*, int> numbers[] = {
            {u"vbTrue", -1},
            {u"vbFalse", 0},
            {u"vbUseDefault", -2},
            {u"vbBinaryCompare", 0},
            {u"vbTextCompare", 1},
            {u"vbDatabaseCompare", 2},
            {u"vbUseSystem", 0},
            {u"vbUseSystemDayOfWeek", 0},
            {u"vbSunday", 1},
            {u"vbMonday", 2},
            {u"vbTuesday", 3},
            {u"vbWednesday", 4},
            {u"vbThursday", 5},
            {u"vbFriday", 6},
            {u"vbSaturday", 7},
            {u"vbFirstJan1", 1},
            {u"vbFirstFourDays", 2},
            {u"vbFirstFullWeek", 3},
            {u"vbGeneralDate", 0},
            {u"vbLongDate", 1},
            {u"vbShortDate", 2},
            {u"vbLongTime", 3},
            {u"vbShortTime", 4},
            {u"vbEmpty", 0},
            {u"vbNull", 1},
            {u"vbInteger", 2},
            {u"vbLong", 3},
            {u"vbSingle", 4},
            {u"vbDouble", 5},
            {u"vbCurrency", 6},
            {u"vbDate", 7},
            {u"vbString", 8},
            {u"vbObject", 9},
            {u"vbError", 10},
            {u"vbBoolean", 11},
            {u"vbVariant", 12},
            {u"vbDataObject", 13},
            {u"vbDecimal", 14},
            {u"vbByte", 17},
            {u"vbArray", 8192},
            {u"vbOKOnly", 0},
            {u"vbOKCancel", 1},
            {u"vbAbortRetryIgnore", 2},
            {u"vbYesNoCancel", 3},
            {u"vbYesNo", 4},
            {u"vbRetryCancel", 5},
            {u"vbCritical", 16},
            {u"vbQuestion", 32},
            {u"vbExclamation", 48},
            {u"vbInformation", 64},
            {u"vbDefaultButton1", 0},
            {u"vbDefaultButton2", 256},
            {u"vbDefaultButton3", 512},
            {u"vbDefaultButton4", 768},
            {u"vbApplicationModal", 0},
            {u"vbSystemModal", 4096},
            {u"vbMsgBoxHelpButton", 0x4000},
            {u"vbMsgBoxSetForeground", 0x10000},
            {u"vbMsgBoxRight", 0x80000},
            {u"vbMsgBoxRtlReading", 0x100000},
            {u"vbOK", 1},
            {u"vbCancel", 2},
            {u"vbAbort", 3},
            {u"vbRetry", 4},
            {u"vbIgnore", 5},
            {u"vbYes", 6},
            {u"vbNo", 7},
            {u"vbBlack", 0},
            {u"vbRed", 0xFF},
            {u"vbGreen", 0xFF00},
            {u"vbYellow", 0xFFFF},
            {u"vbBlue", 0xFF0000},
            {u"vbMagenta", 0xFF00FF},
            {u"vbCyan", 0xFFFF00},
            {u"vbWhite", 0xFFFFFF},
            {u"vbObjectError", -2147221504},
        };
        for (const auto& [key, number] : numbers) all.emplace(QStringView(key).toString(), NumberOf(number));
        std::unordered_map<QString, Variant> folded;
        for (auto& [key, value] : all) folded.emplace(FoldName(key), value);
        return folded;
    }();
    const auto found = constants.find(name);
    return found == constants.end() ? nullptr : &found->second;
}
