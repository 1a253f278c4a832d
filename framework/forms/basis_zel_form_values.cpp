// Fills a form from outside: from a link of another program, or from an import.

#include <QScopeGuard>

#include "framework/controls/key_edit.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/forms/check_list_values.h"
#include "framework/forms/data_import.h"
#include "framework/forms/zelvar_form_navigator.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "platform/components/type_info.h"
#include "platform/controls/standard.h"
#include "platform/data/dataset.h"
#include "platform/runtime/number_text.h"
#include "platform/services/json.h"

namespace {

constexpr qsizetype LongestFileName = 519;

struct ControlValue {
    QString name, value, property;
};

std::vector<ControlValue> ReadControlValues(const QString& json) {
    std::vector<ControlValue> values;
    for (const Json& control : JsonMember<Json>(ParseJson(json), "Controls")) {
        const QString property = JsonMemberText(control, "PropName");
        values.push_back({JsonMemberText(control, "Name"), JsonMemberText(control, "Value"),
                          property.isEmpty() ? u"Text"_s : property});
    }
    return values;
}

[[noreturn]] void Refuse(TControl& control) {
    throw EDataImportException(u"Ekran Tarafında Hata Alındı (SetControlValues)"_s, control);
}

template <class... Kinds>
bool IsOneOf(const TWinControl& control) {
    return (dynamic_cast<const Kinds*>(&control) || ...);
}

// Whether the user could enter the value himself. Other properties of controls contain table names and conditions,
// which must not be set from outside.
bool IsEnteredValue(const TWinControl& control, const QString& property) {
    static const QStringList values{u"TEXT"_s, u"DATE"_s, u"TIME"_s, u"DATETIME"_s, u"CHECKED"_s, u"ITEMINDEX"_s};
    return values.contains(UpperAscii(property)) &&
           IsOneOf<DataBound, TCustomEdit, TCustomComboBox, TCheckBox, TRadioButton, TCustomRadioGroup, TCustomListBox,
                   TDateTimePicker>(control);
}

bool IsOpenForInput(const TWinControl& control) {
    for (const TControl* each = &control; each; each = each->Parent())
        if (!each->Enabled()) return false;
    return control.Visible() && !(IsPublished(&control, u"ReadOnly") && PropertyValue(&control, u"ReadOnly").ToBool());
}

// Reads a date. Links contain it as the number of a day, look-ups as people write it.
TDateTime DateOf(TWinControl& control, const QString& value) {
    std::optional<TDateTime> date = ParseFloat(value.trimmed());
    if (!date) date = ParseDate(value.trimmed());
    if (!date) Refuse(control);
    return *date;
}

bool MeansYes(TWinControl& control, const QString& value) {
    const QString word = UpperAscii(value.trimmed());
    if (word == u"E" || word == u"1" || word == u"TRUE") return true;
    if (word == u"H" || word == u"0" || word == u"-1" || word == u"FALSE") return false;
    Refuse(control);
}

void WriteField(TWinControl& control, TFieldDataLink& link, const QString& value) {
    TField& field = *link.Field();
    const bool isDate = field.DataType == ftDate || field.DataType == ftTime || field.DataType == ftDateTime;
    const Variant given = isDate ? Variant::Date(DateOf(control, value)) : Variant(value);
    if (link.Edit()) field.SetValue(given);
}

void WriteProperty(TWinControl& control, const QString& name, const QString& value) {
    const PropertyInfo* const property = TypeInfo::Of(&control).Find(name);
    if (!property) Refuse(control);
    switch (property->Kind()) {
        case PropertyKind::Integer: return property->SetValue(&control, value.trimmed().toInt());
        case PropertyKind::Float:
        case PropertyKind::Date: return property->SetValue(&control, Variant::Date(DateOf(control, value)));
        case PropertyKind::Boolean: return property->SetValue(&control, MeansYes(control, value));
        default: return property->SetValue(&control, value);
    }
}

void EnterValue(TWinControl& control, const QString& property, QString value) {
    auto* const list = qobject_cast<TCheckListBox*>(&control);
    if (list) {
        SetCheckListByCommaText(*list, value);
        value = QString::number(GetCheckListBits(*list));
    }
    // An entered key searches for its record. It never overwrites the key of the record that is shown.
    if (auto* const key = qobject_cast<TKeyEdit*>(&control)) return key->SetText(value);
    if (TFieldDataLink* const link = DataLinkOf(&control); link && link->Field())
        return WriteField(control, *link, value);
    if (list) return;
    if (auto* const box = qobject_cast<TCheckBox*>(&control)) return box->SetChecked(MeansYes(control, value));
    WriteProperty(control, property, value);
    if (auto* const combo = qobject_cast<TCustomComboBox*>(&control); combo && SameName(property, u"ItemIndex"))
        combo->OnChange(combo);
}

}  // namespace

EDataImportException::EDataImportException(const QString& text, TControl& control)
    : Exception(text + u" Controlname = "_s + control.Name()), fControl(&control) {}

void TBasisZelForm::SetControlValues(const QString& Json, bool StopAtEmpty) {
    const std::vector<ControlValue> values = ReadControlValues(Json);
    BringToFront();
    for (const auto& [name, value, property] : values) {
        auto* const control = qobject_cast<TWinControl*>(GetComponentByNameEx(name));
        if (!control || !IsOpenForInput(*control)) continue;
        if (!IsEnteredValue(*control, property)) Refuse(*control);
        TryFocusControl(control);
        const bool isEmpty = value.trimmed().isEmpty();
        if (isEmpty && StopAtEmpty) return;
        if (!isEmpty) EnterValue(*control, property, value);
        if (!control->CanFocus()) continue;
        SelectNext(control, true);
        CheckActiveControl(*control);
    }
}

// If the focus could not leave a control during an import, the control has refused its value. The import then stops
// with an error.
void TBasisZelForm::CheckActiveControl(TWinControl& Control) {
    if (!ImportDataFlag() || ActiveControl() != &Control || FindNextControl(&Control, true) == &Control) return;
    auto* const edit = qobject_cast<TCustomEdit*>(&Control);
    if (edit) edit->Clear();
    const TNotifyEvent check = std::exchange(Control.OnExit, {});
    const auto putBack = qScopeGuard([&] { Control.OnExit = check; });
    if (TFieldDataLink* const link = DataLinkOf(&Control); link && link->Field()) link->DataSet()->Cancel();
    if (edit) TryFocusControl(FindNextControl(nullptr, true));
    throw EDataImportException(u"Ekran Tarafında Hata Alındı  (CheckActiveControl)"_s, Control);
}

void TBasisZelForm::FillFromLink(const QString& json) {
    if (json.isEmpty()) return;
    SetControlValues(json, true);
    LinkValues given;
    for (const ControlValue& each : ReadControlValues(json)) given.emplace_back(each.name, each.value);
    const DrawingLock lock(*this);
    isOnAfterLinkExecute = false;
    AfterLinkExecute(given);
}

void TBasisZelForm::SetEnableDragDropExcelImport(bool enable) {
    takesImportFiles_ = enable && ThreadSession && IsApprovedVersionAtLeast(9, 0, 20);
    SetAcceptsFiles(takesImportFiles_);
    if (navigator_) navigator_->SetButtonEnable(NavImport, takesImportFiles_);
}

void TBasisZelForm::FilesDropped(const QStringList& files) {
    for (const QString& file : files)
        if (!file.isEmpty() && file.size() <= LongestFileName) DataImportWizardShow(file);
}
