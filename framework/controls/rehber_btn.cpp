#include "framework/controls/rehber_btn.h"

#include "framework/controls/control_text.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/versions.h"
#include "platform/controls/font.h"
#include "platform/controls/form.h"

namespace {
const ClassRegistration<TRehberBtn> registration;
}

TRehberBtn::TRehberBtn(TComponent* owner) : TZelSpeedButton(owner) { SetCaption(u"NR"_s); }

void TRehberBtn::Loaded() {
    TZelSpeedButton::Loaded();
    LoadLookUpIcon();
    if (formCaption_.isEmpty() && Hint.isEmpty() && Tag != 0) Hint = GetIdText(int(Tag));
}

TRehberBtn* TRehberBtn::FindButtonOf(const TWinControl& field) {
    if (!field.Parent()) return nullptr;
    const TControl* before = nullptr;
    for (TControl* control : field.Parent()->Controls()) {
        auto* const button = dynamic_cast<TRehberBtn*>(control);
        const TControl* const served = button && button->LUCustomEdit() ? button->LUCustomEdit() : before;
        if (button && served == &field && button->Visible() && button->Enabled()) return button;
        before = control;
    }
    return nullptr;
}

// Several values are picked in a separate window, unless the program's settings require the standard look-up.
bool TRehberBtn::PicksSeveral() const { return MultipleChoice && !ReadPrgParamFlag(u"REHBER"_s, u"STANDART"_s); }

void TRehberBtn::LoadLookUpIcon() {
    if (!PicksSeveral()) {
        SetCaption({});
        SetZelButtonType(zbtnRehber);
        return;
    }
    SetPngImage(nullptr);
    Font()->SetSize(8);
    Font()->SetBold(true);
    SetCaption(u"..."_s);
}

void TRehberBtn::SetLUFormCaption(const QString& caption) {
    formCaption_ = caption;
    Hint = ResolveTextIdCaption(caption, true);
    ShowHint = true;
}

void TRehberBtn::SetLUCustomEdit(TWinControl* edit) {
    edit_ = edit;
    FreeNotification(edit);
}

void TRehberBtn::Notification(TComponent* component, Operation operation) {
    TZelSpeedButton::Notification(component, operation);
    if (operation == Operation::Remove && component == edit_) edit_ = nullptr;
}

// The key under which users' changes to a look-up are stored. Each button has its own.
QString TRehberBtn::LookupKey() const {
    const QString parent = Parent() ? QLatin1StringView(Parent()->metaObject()->className()).toString() : QString();
    return GetLibraryFileName() + u'_' + parent + u'_' + Name();
}

TLookup TRehberBtn::Lookup() const {
    TLookup lookup{.key = LookupKey(),
                   .table = LUTableName,
                   .columns = {{LU1_FieldName, LU1_DisStr, LU1_FieldType},
                               {LU2_FieldName, LU2_DisStr, LU2_FieldType},
                               {LU3_FieldName, LU3_DisStr, LU3_FieldType},
                               {LU4_FieldName, LU4_DisStr, LU4_FieldType},
                               {LU5_FieldName, LU5_DisStr, LU5_FieldType}},
                   .title = ResolveTextIdCaption(formCaption_, true),
                   .restriction = LURestriction,
                   .returnCount = LUReturnFieldId,
                   .values = {LUMasterFields}};
    for (TLookupColumn& column : lookup.columns) column.caption = ResolveTextIdCaption(column.caption, true);
    return lookup;
}

void TRehberBtn::Pick() {
    if (PicksSeveral())
        ThreadLastValue = SelectMultipleValueFromLookUp(this);
    else
        ShowLookup(Lookup());
    ResultStr = ThreadLastValue;
    SetControlText(edit_, ResultStr);
}

void TRehberBtn::Click() {
    ThreadLastValue.clear();
    ResultStr.clear();
    const TForm* const form = ParentForm();
    SetLookupControlName(form ? QLatin1StringView(form->metaObject()->className()) + u'.' + Name() : QString());
    if (!LUTableName.isEmpty() && !LU1_FieldName.isEmpty()) Pick();
    TZelSpeedButton::Click();
}

#include "moc_rehber_btn.cpp"
