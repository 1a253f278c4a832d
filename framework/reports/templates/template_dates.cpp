/*
 * Finds the dates on a selection form and later moves them to days worked out from today.
 * ListDateFields describes a date either by the name of its control or by the row of its
 * restriction, with Tag telling which value of the restriction is meant. UpdateDinamikTarihFields
 * takes such entries back and, by the sign of KisitLbIndx, hands them to SetControl or
 * SetRestriction. The form holds the result, and nothing is kept here between calls.
 */
#include "framework/reports/templates/template_dates.h"

#include "framework/foundation/messages.h"
#include "framework/reports/on_sorgu_form.h"
#include "framework/reports/selection_sql.h"
#include "framework/reports/templates/form_state.h"
#include "platform/controls/standard.h"
#include "platform/data/field_type.h"
#include "platform/runtime/clock.h"

namespace {

// A name that no longer matches an enabled, visible control is passed over silently. The loop
// doesn't stop at the first match.
void SetControl(TOnSorguForm& form, const QString& name, TDateTime day) {
    for (const OptionControl& option : OptionControlsOf(form)) {
        TWinControl* const control = option.control;
        if (!SameName(option.name, name) || !control->Enabled() || !control->Visible()) continue;
        if (auto* picker = dynamic_cast<TDateTimePicker*>(control)) picker->SetDate(day);
        if (auto* edit = dynamic_cast<TCustomEdit*>(control)) edit->SetText(DateToText(day));
    }
}

// Changes only one value of a range, because the other one may not follow the calendar.
void SetRestriction(TOnSorguForm& form, const TRaporTaslakDinamikTarih& entry, TDateTime day) {
    // If the open page makes restrictions itself, it would replace this one when the report runs. So switch to the page
    // of the restrictions first.
    if (form.OnSorguPCont->ActivePage()->OnExit && form.KisitTabSheet->TabVisible()) {
        // The choice is copied before the page turn and put back after it, so that ShowQueryState
        // works with the same choice as before.
        const TZelArray chosen = form.Data;
        TurnToPage(form, *form.KisitTabSheet);
        form.Data = chosen;
        form.ShowQueryState();
    }
    const int row = entry.KisitLbIndx;
    // The stored row is only a position, and the list may have become shorter since, so the bound
    // is tested before the caption is read.
    if (row >= form.KisitLB->Items()->Count() || (*form.KisitLB->Items())[row] != entry.Description) return;
    QStringList values = ReadRestrictionValues(ftDate, form.GetSelectInfoDetail(row));
    // If the row was a range when the template was saved but has one value now, an entry with Tag
    // 1 is out of bounds and is skipped below.
    values.resize(form.GetSelectTypeInfo(row) == IsBetween ? 2 : 1);
    if (entry.Tag < 0 || entry.Tag >= values.size()) return;
    values[entry.Tag] = DateToText(day);
    // The whole detail text is rebuilt, so the unchanged value of a range has to be formatted
    // again as well.
    for (QString& value : values) value = FormatRestrictionValue(ftDate, value);
    form.SetSelectInfoDetail(row, values.join(u" And "_s));
}

}  // namespace

// Takes the caption of the label that belongs to a control, without its & marks. For a control
// Tarih__1, the suffix is " - 1" and the label sought is Tarih_L. The three characters cut off are
// the two underscores and one digit.
QString GetControlDescription(const TComponent& control) {
    QString name = control.Name(), suffix;
    if (name.contains(u"__") && name.back().isDigit()) {
        suffix = u" - "_s + name.section(u"__"_s, 1);
        name.chop(3);
    }
    const auto* label = dynamic_cast<const TLabel*>(control.Owner()->FindComponent(QString(name + u"_L"_s)));
    if (label) return label->Caption().remove(u'&') + suffix;
    // Many labels aren't named after their control. So use the last label before the control.
    const auto* const field = dynamic_cast<const TControl*>(&control);
    if (!field || !field->Parent()) return control.Name();
    // Stops at the control itself, so labels that follow it in the parent's list don't count.
    for (const TControl* sibling : field->Parent()->Controls()) {
        if (sibling == field) break;
        if (const auto* before = dynamic_cast<const TLabel*>(sibling)) label = before;
    }
    return label ? label->Caption().remove(u'&') + suffix : control.Name();
}

TRaporTaslakDinamikTarihList ListDateFields(TOnSorguForm& form) {
    TRaporTaslakDinamikTarihList list;
    for (const auto& [name, control] : OptionControlsOf(form)) {
        if (!control->Visible() || !IsDateControl(*control)) continue;
        TRaporTaslakDinamikTarih& entry = list.emplace_back();
        entry.ControlName = name;
        entry.ControlClassName = control->ClassName();
        entry.Description = GetControlDescription(*control);
    }
    for (int row = 0; row < form.KisitLB->Items()->Count(); ++row) {
        const int kind = form.GetSelectTypeInfo(row);
        // Tag can name the first or second value of a row, so a row that holds a list of values is
        // left out, like a row with brackets.
        const bool isDay =
            form.GetParantezler(row) == NoBracket && IsDayFieldType(form.GetColumnDataTypes(form.GetSelectInfo(row)));
        if (!isDay || kind == IsOneOf) continue;
        // A range yields two entries with the same row and caption, which differ in Tag: 0 for its
        // first value and 1 for its second.
        for (int value = 0; value < (kind == IsBetween ? 2 : 1); ++value) {
            TRaporTaslakDinamikTarih& entry = list.emplace_back();
            entry.KisitLbIndx = row;
            entry.Description = (*form.KisitLB->Items())[row];
            entry.Tag = value;
        }
    }
    return list;
}

// The try block encloses the whole function, so the first failure ends the loop. Dates that were
// set before it keep their new values.
void UpdateDinamikTarihFields(TOnSorguForm& form, const TRaporTaslakDinamikTarihList& dates) try {
    for (const TRaporTaslakDinamikTarih& entry : dates) {
        if (entry.DatePolicy() == dtpNone) continue;
        // Cuts off the time of day, because a TDateTime counts days: 45000.75 becomes 45000.
        const TDateTime day = std::floor(entry.Calculate(Today()));
        entry.KisitLbIndx < 0 ? SetControl(form, entry.ControlName, day) : SetRestriction(form, entry, day);
    }
} catch (const Exception& error) {
    RaiseWarning(u"UpdateDinamikTarihFields "_s + error.Message());
}
