// The page of incentives: which fields a law's check box shows, and which laws exclude each other.

#include "framework/controls/dbn_edit.h"
#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_numbers.h"
#include "module/records/mir_sabit_form.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"

namespace {

// A remission that runs for a number of months from a start date. The controls and columns for date and length are
// named after its check box.
struct TimedRemission {
    // The name of the check box without "__1" or "__2". From DBCBK7166M8 come DBCBK7166M8_TARIH__1
    // and DBCBK7166M8_SURE__1 for the card, the same with "__2" for the month, and the shared
    // labels DBCBK7166M8_TARIH_L and DBCBK7166M8_SURE_L.
    QString twin;
    int dateText, lengthText;
    // The length that RemissionClick writes when the law is switched off.
    int lengthWhenOff = 0;
    QString excludeMonthBox;  // check box that excludes the current month
};

// Each entry needs all its controls on the form under the derived names, because they are looked
// up without a test. An empty last value means that the law has no box for excluding the month.
const TimedRemission TimedRemissions[] = {
    {u"DBCBK6111GM10"_s, 2022, 2023, 0, u"DbCb6111Dahil"_s},
    {u"DBCBK4447GM19"_s, 14472, 14473, 0, u"DbCb4447Dahil"_s},
    {u"DBCBK7166M8"_s, 14486, 14487, 3, {}},
    {u"DBCBK7256M28"_s, 14590, 14591, 0, {}},
    {u"DBCBK4447M30"_s, 14593, 14594, 0, u"DbCb4447M30Dahil"_s},
    {u"DBCBK4447GM26"_s, 14581, 14583, 0, {}},
};

constexpr int EmployersPremium = 1322;

// The caption of a flag without a second text is the first text alone. With one, it follows in
// brackets.
struct FlagText {
    QString twin;
    int text;
    int bracketText = 0;
};

const FlagText FlagTexts[] = {
    {u"DBCBK5763M20"_s, 771, EmployersPremium},
    {u"DBCBK5763M24"_s, 772, 216},
    {u"DBCBK5921GM9"_s, 1872, EmployersPremium},
    {u"DBCBK5921EM2"_s, 2030, EmployersPremium},
    {u"DBK6486_TERKIN"_s, 14324},
    {u"DBK6645_TERKIN"_s, 781},
    {u"cbK687_TERKIN_isci"_s, 787},
    {u"cbK687_GV_TERKIN"_s, 788},
    {u"cbK687_DV_TERKIN"_s, 789},
    {u"DBCBK6111GM10"_s, 2021, EmployersPremium},
    {u"DBCBK4447GM19"_s, 14471},
    {u"DBCBK7166M8"_s, 14485},
    {u"DBCBK7256M28"_s, 14589},
    {u"DBCBK4447M30"_s, 14592},
    {u"DBCBK4447GM26"_s, 14582},
};

QString CaptionOf(int text, int bracketText = 0) {
    return bracketText == 0 ? GetIdText(text) : u"%1 (%2)"_s.arg(GetIdText(text), GetIdText(bracketText));
}

template <class Control>
Control& FindControl(const TForm& form, const QString& name) {
    // A control of another type raises std::bad_cast, so a control that is renamed or replaced on
    // the form has to be changed in the tables above as well.
    return dynamic_cast<Control&>(*form.FindComponent(name));
}

}  // namespace

QString TMirSabitForm::ActiveTwin(const QString& name) const { return name + (isMonthly_ ? u"__2"_s : u"__1"_s); }

void TMirSabitForm::SetRemissionCaptions() {
    for (const FlagText& flag : FlagTexts)
        for (const QString& side : {u"__1"_s, u"__2"_s})
            FindControl<TCheckBox>(*this, flag.twin + side).SetCaption(CaptionOf(flag.text, flag.bracketText));
    for (const TimedRemission& law : TimedRemissions) {
        FindControl<TLabel>(*this, law.twin + u"_TARIH_L"_s).SetCaption(GetIdText(law.dateText));
        FindControl<TLabel>(*this, law.twin + u"_SURE_L"_s).SetCaption(GetIdText(law.lengthText));
    }
    // The month is put before the caption that is already there, so March 2024 gives "3/2024"
    // followed by it. A second call would add the month again, so this method is meant to run once
    // for a form.
    for (TCheckBox* box : {DbCb6111Dahil, DbCb4447Dahil, DbCb4447M30Dahil})
        box->SetCaption(u"%1/%2"_s.arg(Ay()).arg(Yil()) + box->Caption());
    NEK4857M30_L->SetCaption(GetIdText(1816));
    NEArge_L->SetCaption(CaptionOf(755, EmployersPremium) + u" (%)"_s);
    DBNArgeMuafOran_L->SetCaption(CaptionOf(779, 1330) + u" (%)"_s);
    ARGE_DAMGAMUAF_ORAN_L->SetCaption(GetIdText(14334));
}

// Brings the page in line with the ticks on the active side. It reads the check boxes, not the
// fields, so it must run after the boxes show their row, and again after each click.
void TMirSabitForm::ShowRemissions() {
    const auto flag = [this](const QString& twin) -> TCheckBox& {
        return FindControl<TCheckBox>(*this, ActiveTwin(twin));
    };
    for (const TimedRemission& law : TimedRemissions) {
        const bool isOn = flag(law.twin).Checked();
        for (const QString& part : {law.twin + u"_TARIH"_s, law.twin + u"_SURE"_s}) {
            FindControl<TControl>(*this, part + u"_L"_s).SetVisible(isOn);
            // Only the active twin is touched here. The other one has been hidden by
            // sicil_aylik_alanlari.
            FindControl<TControl>(*this, ActiveTwin(part)).SetVisible(isOn);
        }
        if (law.excludeMonthBox.isEmpty()) continue;
        FindControl<TControl>(*this, law.excludeMonthBox).SetVisible(isOn);
        // The month can be excluded only in an employee month. On the card the box is visible with
        // its law but can't be changed.
        FindControl<TControl>(*this, law.excludeMonthBox).SetEnabled(isMonthly_);
    }
    btnK6111Bilgi->SetVisible(flag(u"DBCBK6111GM10"_s).Checked());

    // A ticked box stays enabled: if a card has laws that exclude each other, it could never be corrected otherwise.
    const auto allow = [this](TCheckBox& box, bool allowed) {
        box.SetEnabled((allowed || box.Checked()) && SetZelvarVCLEnabled(box, true));
    };
    TCheckBox& unemployment = flag(u"dbchkSSK_ISZ_ISVR_TESVIK"_s);
    // The unemployment incentive and the four laws below exclude each other, but those four don't
    // exclude one another. All of them are visited before the incentive itself is decided, since a
    // single tick is enough to block it.
    bool hasExcludedLaw = false;
    for (const QString& excludedLaw :
         {u"DBCBK4447GM19"_s, u"cbK687_TERKIN_isci"_s, u"cbK687_GV_TERKIN"_s, u"cbK687_DV_TERKIN"_s}) {
        hasExcludedLaw |= flag(excludedLaw).Checked();
        allow(flag(excludedLaw), !unemployment.Checked());
    }
    allow(unemployment, !hasExcludedLaw);
}

// This event comes only when the user clicks a check box, not when a record is shown in it.
void TMirSabitForm::RemissionClick(TObject* Sender) {
    const auto& flag = dynamic_cast<const TDBCheckBox&>(*Sender);
    TXQuery& row = isMonthly_ ? *sicil_aylik : *MirSabitQ;
    // Brings the click into the row first, before its fields are read and changed below.
    row.UpdateRecord();
    ShowRemissions();
    // Removing the three characters of "__1" or "__2" gives the name used in the table. Flags that
    // don't run for a period are finished here.
    const auto law = std::ranges::find(TimedRemissions, flag.Name().chopped(3), &TimedRemission::twin);
    if (law == std::end(TimedRemissions)) return;

    TField& start = *row.FieldByName(flag.DataField() + u"_TARIH"_s);
    // A law that is switched off loses its start date, and its length goes back to the value in
    // the table, so no old period remains behind the hidden controls.
    if (!flag.Checked()) {
        start.Clear();
        return row.FieldByName(flag.DataField() + u"_SURE"_s)->SetAsInteger(law->lengthWhenOff);
    }
    const TDateTime entry = MirSabitQ->FieldByName(u"GIRISTAR")->AsDateTime();
    // A start date that is already there is kept. Otherwise the period starts with the employee's
    // entry or, if that isn't known, with the first day of the month.
    if (!IsDateSet(start.AsDateTime())) start.SetAsDateTime(IsDateSet(entry) ? entry : FirstDay());
    if (law->excludeMonthBox.isEmpty() || !isMonthly_) return;
    const auto& box = FindControl<TDBCheckBox>(*this, law->excludeMonthBox);
    // The box has just become visible but nobody has clicked it. Writing its state gives the
    // column a definite E or H.
    box.Field()->SetAsString(box.Checked() ? u"E"_s : u"H"_s);
}
