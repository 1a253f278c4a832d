#include "framework/controls/entry_control.h"

#include "framework/controls/control_text.h"
#include "platform/controls/form.h"
#include "platform/controls/frame.h"
#include "platform/controls/group_box.h"
#include "platform/runtime/clock.h"

void TLastValue::Keep(const QString& text) { AssignLastValue(value_, text); }

void GoToNextControl(const TControl& control) {
    if (TForm* form = control.ParentForm()) form->Post(WM_NEXTDLGCTL);
}

TControl* FindLabelOf(const TControl& control) {
    const TWinControl* const parent = control.Parent();
    const bool isGroupButton = dynamic_cast<const TGroupButton*>(&control);
    QString name = isGroupButton && parent ? parent->Name() : control.Name();
    if (name.isEmpty()) return nullptr;
    constexpr int copyMark = 3;
    if (name.contains(u"__") && name.back().isDigit()) name.chop(copyMark);
    const TComponent* const owner = dynamic_cast<const TFrame*>(parent) ? parent : control.ParentForm();
    return owner ? dynamic_cast<TControl*>(owner->FindComponent(name + u"_L"_s)) : nullptr;
}

void EnableLabelOf(const TControl& control) {
    if (TControl* const label = FindLabelOf(control)) label->SetEnabled(control.Enabled());
}

QString BuildDateEditMask() {
    QString mask = u"!"_s;
    QChar before;
    for (const QChar c : ProcessFormat().shortDateFormat.toUpper()) {
        const bool mayBeMissing = (c == u'D' || c == u'M') && c != before;
        mask += mayBeMissing ? u'9' : u"DMY"_s.contains(c) ? u'0' : u'/';
        before = c;
    }
    return mask + u";1;_"_s;
}

QString CompletedDate(QString text) {
    constexpr QChar blank = u'_';
    const qsizetype yearAt = ProcessFormat().shortDateFormat.indexOf(u"yyyy"_s, 0, Qt::CaseInsensitive);
    const QString year = yearAt < 0 ? QString() : text.mid(yearAt, 4);
    const bool isShortYear = year.endsWith(u"__") && !year.left(2).contains(blank);
    const QString today = DateToText(Today());
    for (qsizetype i = 0; i < std::min(text.size(), today.size()); ++i)
        if (text[i] == blank && !(isShortYear && i >= yearAt && i < yearAt + 4)) text[i] = today[i];
    if (!isShortYear) return text;
    text.remove(yearAt + 2, 2);
    const auto date = ParseDate(text);
    return date ? DateToText(*date) : text;
}
