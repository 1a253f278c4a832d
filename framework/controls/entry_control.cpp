#include "framework/controls/entry_control.h"

#include "framework/controls/control_text.h"
#include "platform/controls/form.h"
#include "platform/runtime/clock.h"

void TLastValue::Keep(const QString& text) { AssignLastValue(value_, text); }

void GoToNextControl(const TControl& control) {
    if (TForm* form = control.ParentForm()) form->Post(WM_NEXTDLGCTL);
}

void EnableLabelOf(const TControl& control) {
    const auto* const form = dynamic_cast<const TForm*>(control.Owner());
    if (!form) return;
    QString name = control.Name();
    if (name.contains(u"__") && name.back().isDigit()) name.chop(3);
    auto* const label = dynamic_cast<TControl*>(form->FindComponent(name + u"_L"_s));
    if (label) label->SetEnabled(control.Enabled());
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
