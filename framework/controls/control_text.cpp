/*
 * Reads and writes the text of a control without knowing its class. It asks what the control
 * offers instead: a data link with a field, a published property or the interface ILookUpSetValue.
 * The remaining functions are independent helpers for captions, recalled values, dates and class
 * names.
 */
#include "framework/controls/control_text.h"

#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/text_routines.h"
#include "platform/components/type_info.h"
#include "platform/controls/edit.h"
#include "platform/controls/screen.h"
#include "platform/data_controls/data_bound.h"

namespace {

bool IsReadOnly(TWinControl& control) {
    // With a bound field the link decides alone; the control's own ReadOnly property counts only
    // without one.
    if (const TFieldDataLink* const link = DataLinkOf(&control); link && link->Field()) return !link->CanModify();
    return IsPublished(&control, u"ReadOnly") && PropertyValue(&control, u"ReadOnly").ToBool();
}

}  // namespace

QString GetActiveControlText() {
    TWinControl* const control = Screen().ActiveControl();
    if (!control) return {};
    // The published text wins over the field's, so typed text that is not yet in the record is
    // returned too.
    if (IsPublished(control, u"Text")) return PropertyValue(control, u"Text").ToText();
    const TFieldDataLink* const link = DataLinkOf(control);
    return link && link->Field() ? link->Field()->AsString() : QString();
}

bool SetControlText(TWinControl* control, const QString& text) {
    if (!control || !control->Enabled() || !control->Visible() || text.isEmpty() || IsReadOnly(*control)) return false;
    TryFocusControl(control);
    // A control with its own SetValue does everything itself: neither its field nor its Text
    // property is set here afterwards.
    if (auto* const own = dynamic_cast<ILookUpSetValue*>(control)) {
        own->SetValue(text);
        return true;
    }
    TFieldDataLink* const link = DataLinkOf(control);
    if (link && link->Field()) {
        // Only a browsing dataset needs Edit(); one that is already inserting or editing keeps its
        // state.
        if (link->DataSet()->State() == TDataSetState::Browse) link->DataSet()->Edit();
        link->Field()->SetAsString(text);
    }
    if (IsPublished(control, u"Text")) SetPropertyValue(control, u"Text", text);
    // A picked value counts as user input, like a typed one.
    if (auto* const edit = dynamic_cast<TCustomEdit*>(control); edit && !link) edit->SetModified(true);
    return true;
}

QString ResolveTextIdCaption(const QString& caption, bool removeAmpersand) {
    if (!caption.contains(u'#')) return caption;
    const QString text = GetIdText(int(TextToIntStrict(caption.mid(1))));
    return removeAmpersand ? RemoveText(u"&"_s, text) : text;
}

void AssignLastValue(Variant& lastValue, const QString& text) {
    // The setting is read only for a blank text. Unless it is on, the earlier value survives.
    if (!text.trimmed().isEmpty() || ReadPrgParamFlag(u"SONDEGER"_s, u"BOSGEC"_s)) lastValue = text;
}

bool ConfirmCenturyOfDate(TDateTime& date) {
    constexpr int yes = 6, textOfQuestion = 2746, commonTexts = 255, firstYear = 1900;
    // Zero and dates up to EmptyDate stand for no date. They get year 0, so the user is not asked
    // about them.
    const int year = date == 0 || date <= EmptyDate ? 0 : DecodeDate(date).year;
    if (year <= 0 || year >= firstYear) return false;
    if (ShowMessageBox(GetTextById(textOfQuestion, commonTexts), QuestionMessage) != yes) return false;
    // Writing the date with a two-digit year drops its century, and reading it back chooses a new
    // one: 05.03.0023 becomes "05.03.23" and then 05.03.2023. Both directions must use the same
    // format, whatever the process has set.
    FormatSettings format = ProcessFormat();
    format.dateSeparator = u'.';
    format.shortDateFormat = u"dd.mm.yy"_s;
    format.twoDigitYearWindow = 50;
    date = TextToDate(DateToText(date, format), format);
    return true;
}

bool ComponentInheritsFromClassName(const TComponent* component, QStringView className) {
    // Climbs from the component's own class to its bases. A null component has no class to start
    // from and gives false.
    for (const QMetaObject* type = component ? component->metaObject() : nullptr; type; type = type->superClass())
        if (className == QLatin1StringView(type->className())) return true;
    return false;
}
