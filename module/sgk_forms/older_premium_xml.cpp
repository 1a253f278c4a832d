/*
 * Turns each employee's calculated month into rows of the e-declaration. Add splits the month into
 * ordinary days, mining days and separately declared leave, and AddInsuredXmlRow files each part
 * under its law and document kind with the same personal data. The document grows with every call,
 * and one choice of kind depends on what it already contains, so the order of employees matters.
 */
#include "module/sgk_forms/older_premium_xml.h"

#include "module/common/payroll_settings.h"
#include "module/sgk_online/declarations.h"
#include "module/sgk_online/premium/declaration_xml.h"
#include "module/sgk_online/premium/law_codes.h"

namespace {

constexpr int FullMonth = 30;
const QString OtherReasons = u"13"_s;

// A blank value leaves the attribute out instead of writing it empty.
void SetIfAny(const XmlElement& row, QStringView name, const QString& value) {
    if (!value.trimmed().isEmpty()) row.SetAttribute(name, value);
}

}  // namespace

OlderPremiumXml::OlderPremiumXml(const OlderPremiumOptions& options, const TDataSet& company)
    : Document(NewDeclarationXml(TISYERIData(company), {options.month.month, options.month.year, options.nature})),
      options_(options) {}

void OlderPremiumXml::Add(const OlderPremiumMonth& month, int number) {
    const QString law = Text(month.Row, u"KANUN"), kind = Text(month.Row, u"BELGE");
    const QString exitReason = month.Exit ? month.Exit->reasonCode : QString();
    // A difference payroll adds earnings to days that were declared before, so it declares no days itself.
    const auto declared = [this](DaysAndEarnings part) {
        return DaysAndEarnings{options_.isDifference ? 0 : part.days, part.earnings};
    };
    const DaysAndEarnings normal = declared(month.Normal), mining = declared(month.Mining);
    QString reason = month.EgunNeden();
    if (month.IsOnRemissionDocument()) {
        reason = month.MissingReason.value_or(QString());
        // On a remission document, fewer than 30 days need a reason even if none was recorded.
        if (reason.isEmpty() && normal.days < FullMonth) reason = OtherReasons;
    }

    // An exit or a reason for missing days is declared even without days or earnings, on a row
    // with zeros. With mining days, there is a mining row anyway.
    const bool hasNews = month.Mining.days == 0 && (month.Exit || month.MissingReason);
    if (normal.days > 0 || normal.earnings != 0 || hasNews || options_.isDifference) {
        // 20 ordinary and 10 notional days make a full month, yet each row shows fewer than 30
        // days. So both rows get 13 as the reason.
        if (month.IsNotional() && month.Mining.days != 0 && month.Mining.days + normal.days == FullMonth)
            reason = OtherReasons;
        const XmlElement row = AddInsuredXmlRow(month, number, law, kind, normal);
        AddLeave(row, month.PaidLeave());
        SetIfAny(row, u"EKSIKGUNNEDENI", reason);
        SetIfAny(row, u"ISTENCIKISNEDENI", exitReason);
    }
    if (month.Mining.days > 0) {
        const XmlElement row = AddInsuredXmlRow(month, number, law, month.IsNotional() ? u"03"_s : u"05"_s, mining);
        // If ordinary days were declared too, they account for part of the gap, so the reason here
        // is 13. An employee with notional days only keeps his own reason.
        if (month.IsNotional() && mining.days < FullMonth && !reason.trimmed().isEmpty())
            row.SetAttribute(u"EKSIKGUNNEDENI", normal.days != 0 ? OtherReasons : reason);
        if (month.IsNotional()) SetIfAny(row, u"ISTENCIKISNEDENI", exitReason);
    }
    if (const std::optional<DaysAndEarnings> leave = month.LeaveOnSeparateDocument()) {
        const QString noLaw = NoLaw.toString(), ordinary = u"01"_s;
        // The lookup comes before the new row is added. Leave joins the document of kind 01
        // without a law if one exists by now; otherwise it goes under the employee's own kind.
        const bool hasOrdinary = bool(FindDeclarationNode(Document.Root(), noLaw, ordinary));
        // The empty amounts give 0 days and 0 earnings, as the leave has attributes of its own.
        const XmlElement row = AddInsuredXmlRow(month, number, noLaw, hasOrdinary ? ordinary : kind, {});
        AddLeave(row, *leave);
        row.SetAttribute(u"EKSIKGUNNEDENI", OtherReasons);
        SetIfAny(row, u"ISTENCIKISNEDENI", exitReason);
    }
}

XmlElement OlderPremiumXml::AddInsuredXmlRow(const OlderPremiumMonth& month, int number, const QString& law,
                                             const QString& kind, DaysAndEarnings declared) {
    const TDataSet& employee = month.Row;
    const XmlElement row = AddRowToDocument(Document.Root(), law, kind);
    row.SetAttribute(u"SIRA", QString::number(number))
        .SetAttribute(u"SIGORTALISICIL", Text(employee, u"SSKNO").trimmed());
    // Foreigners under an agreement with their country have no identity number.
    if (Text(employee, u"BELGE").trimmed() != u"15") row.SetAttribute(u"TCKNO", Text(employee, u"TCKIMLIK"));
    row.SetAttribute(u"AD", Text(employee, u"ADI")).SetAttribute(u"SOYAD", Text(employee, u"SOYADI"));
    SetIfAny(row, u"ILKSOYAD", Text(employee, u"ILKSOYADI"));
    row.SetAttribute(u"PEK", FormatDeclarationAmount(RoundAmount(declared.earnings)));
    row.SetAttribute(u"GUN", PlainNumber(declared.days));
    if (month.Entry) row.SetAttribute(u"GIRISGUN", FormatDateTime(u"ddmm"_s, month.Entry->entry));
    // An exit before the last entry is left out: someone who left on the 10th and returned on the
    // 20th is declared with his entry only. Entry and exit on the same day are both written.
    if (month.Exit && (!month.Entry || month.Exit->exit >= month.Entry->entry))
        row.SetAttribute(u"CIKISGUN", FormatDateTime(u"ddmm"_s, month.Exit->exit));
    return row;
}

void OlderPremiumXml::AddLeave(const XmlElement& row, DaysAndEarnings leave) const {
    // A difference row carries the leave attributes even if the amount is 0.
    if (!options_.isDifference && leave.days < 1) return;
    row.SetAttribute(u"UCRETLIIZINGUN", PlainNumber(options_.isDifference ? 0 : leave.days));
    row.SetAttribute(u"UIPEK", FormatDeclarationAmount(leave.earnings));
}
