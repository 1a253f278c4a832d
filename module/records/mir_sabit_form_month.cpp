// Many values are stored on the employee's card and also in his employee month. If he has a current employee month,
// they are edited there.

#include <QScopedValueRollback>

#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "module/records/mir_sabit_form.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/engine/lines/carried_columns.h"
#include "module/shell/refusal.h"
#include "module/wagecodes/k6111_gm10_bilgi_form.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"
#include "module/shell/payroll_lookups.h"

namespace {

// The column name is also the ending of two more columns, with GV_ and SSK_ before it, which hold
// the exempt children of the same level. CheckExemptChildren compares these with the plain column.
struct Level {
    QString column;
    QString name;
};
// The names end with a space because the message puts them directly before the next word. The
// first level counts all children and has no name, so its message has no school in it.
const Level SchoolLevels[] = {{u"COCUK_ADEDI"_s, u""_s},           {u"OKUL_ONCESI_COCUK"_s, u"okul öncesi "_s},
                              {u"ILKOKUL_COCUK"_s, u"ilkokul "_s}, {u"ORTA_COCUK"_s, u"ortaokul "_s},
                              {u"LISE_COCUK"_s, u"lise "_s},       {u"YUKSEK_COCUK"_s, u"yüksek okul "_s}};

// The name of a box is its column, after two letters for the kind of control.
QString ColumnOfBox(const TCheckBox& box) { return box.Name().mid(2).toUpper(); }

}  // namespace

// --- Fields of the card and of the employee month ---

void TMirSabitForm::sicil_aylik_alanlari(bool monthly) {
    // Set first, because ShowRemissions and ActiveTwin below choose the twin of each control by
    // it.
    isMonthly_ = monthly;
    for (TControl* control :
         std::initializer_list<TControl*>{hesap_kodu, hesap_kodu_rehber, sendika, SENDIKA_REHBER, isci_memur, DGider})
        control->SetEnabled(monthly);
    // An inactive control is disabled and hidden without asking SetZelvarVCLEnabled. A control in
    // hiddenByDesign_ stays hidden even when its side is active.
    const auto show = [this](TControl& control, bool active) {
        control.SetEnabled(active && SetZelvarVCLEnabled(control, true));
        control.SetVisible(active && !hiddenByDesign_.contains(&control));
    };
    show(*Inddil_cb, monthly);
    show(*IndDil_psabit, !monthly);
    for (int i = 0; i < ComponentCount(); ++i) {
        auto* control = dynamic_cast<TControl*>(Component(i));
        if (!control || !control->Name().contains(u"__")) continue;
        // Controls with "__" in their name come in twins: "__1" edits the card and "__2" the
        // employee month, and only one side is shown. A new control needs this ending to take
        // part.
        const bool ofMonth = control->Name().endsWith(u"__2");
        show(*control, ofMonth == monthly);
        // Both twins share one label, named without the ending: NEAsgOran__2 loses three
        // characters and leads to NEAsgOran_L. A twin without such a label is simply skipped.
        if (auto* label = dynamic_cast<TControl*>(FindComponent(control->Name().chopped(3) + u"_L"_s)))
            label->SetEnabled(SetZelvarVCLEnabled(*label, true));
    }
    // Must follow the loop, which has just shown all twins of the active side, including the dates
    // and lengths of laws that aren't ticked. ShowRemissions hides those again.
    ShowRemissions();
    // Comes last for the same reason: the loop would show these controls again for years before
    // 2008.
    const bool hadAllowance = IsYearAtLeast(Sirket(), 2008);
    if (hadAllowance) return;
    for (TControl* control : std::initializer_list<TControl*>{NEAsgOran_L, NEAsgOran__1, NEAsgOran__2})
        control->SetVisible(false);
}

// The payslip's password is stored encrypted, on the card and in the employee month.
void TMirSabitForm::KeepPasswordSecret(TXQuery& row) {
    // Text read from the database is decoded and text on its way there is encoded, so the rest of
    // the code sees the plain password. The ending of the name is compared, so a column with a
    // prefix is covered too. Empty passwords are left alone.
    row.OnFieldExpression = [](TField* field, Variant& value, bool fromDatabase) {
        if (field->FieldName.endsWith(u"BORDRO_SIFRE") && !value.ToText().isEmpty())
            value = ScrambleTextDir(value.ToText(), !fromDatabase);
    };
}

// --- The employee month ---

void TMirSabitForm::ShowMonth() {
    // The flag and the five controls are reset first, because the card shown before may have gone
    // through ShowPastMonth, which turns them off.
    isPastMonth_ = false;
    for (TControl* control :
         std::initializer_list<TControl*>{Drc1Yakin_Edt, Drc2Yakin_Edt, Drc3Yakin_Edt, NEASGDAHCOC, CBAsgGec})
        control->SetEnabled(true);
    // A stored month is looked for before the exit is considered, so an employee who left but has
    // a row for this month can still be edited there.
    if (sicil_aylik->FindKey(MonthKey())) return sicil_aylik_alanlari(true);
    if (HasLeftBefore()) return ShowPastMonth();
    BeginMonthRow();
    sicil_aylik_alanlari(true);
}

// Begins a new row, even if another new row is being entered.
void TMirSabitForm::BeginMonthRow() {
    // The rollback restores the previous value instead of setting false. So when callers that are
    // filling the form themselves call this, or when the insert event sets the flag again, the
    // outer filling goes on undisturbed.
    const QScopedValueRollback filling(isFilling_, true);
    if (sicil_aylik->State() == TDataSetState::Insert) sicil_aylik->ReadCurrent();
    sicil_aylik->Insert();
}

// Shows the latest month of an employee who has left, for reading only.
void TMirSabitForm::ShowPastMonth() {
    // Set before the row is begun: while it is false, sicil_aylik_dsDataChange takes a changed
    // field for the clerk's input and marks the card as changed.
    isPastMonth_ = true;
    BeginMonthRow();
    for (TControl* control :
         std::initializer_list<TControl*>{Drc1Yakin_Edt, Drc2Yakin_Edt, Drc3Yakin_Edt, NEASGDAHCOC, CBAsgGec})
        control->SetEnabled(false);
    // The row only supplies values to look at, so the controls of the card are the ones shown.
    sicil_aylik_alanlari(false);
}

// Fills a new employee month in two steps: first fixed starting values, then, for an employee who
// already has a card, the values of his nearest stored month over them. SICILNO isn't set here but
// in sicil_aylikBeforePost, when the number is final.
void TMirSabitForm::sicil_aylikAfterInsert(TObject*) {
    const QScopedValueRollback filling(isFilling_, true);
    const auto set = [this](QStringView column, const Variant& value) {
        sicil_aylik->FieldByName(column)->SetValue(value);
    };
    set(u"ISYERI", CurrentCompany());
    set(u"YIL", Yil());
    set(u"AY", Ay());
    set(u"AYICI", 0);
    set(u"HESAPKODU", Text(Sirket(), u"DEFHESAP"));
    set(u"UCRET_NEVI", u"A"_s);
    set(u"TAS_VAR", u"E"_s);
    set(u"ISCI_MEMUR", u"I"_s);
    set(u"SSK_DURUM", u"N"_s);
    set(u"SSKBELGE", u"01"_s);
    set(u"SSKKANUN", u"00000"_s);
    set(u"MEDENIHAL", u"B"_s);
    set(u"S_YEDEK2", u"E"_s);
    for (const QStringView no : {u"TASGERI", u"NETTENGIT", u"ASGARI_UCRETLI", u"GOCMEN", u"SSK_AILE", u"GV_AILE"})
        set(no, u"H"_s);
    set(u"SAKATLIK_DRC", 0);
    for (const Level& level : SchoolLevels)
        for (const QString& exempt : {u"GV_"_s, u"SSK_"_s}) set(exempt + level.column, 0);
    // Someone who is being hired has no months to take values from, so the starting values stay.
    if (!MirSabitQ->Active() || IsHiring()) return;

    // An employee who was recorded after this month had been closed gets the values of his nearest employee month.
    const EmployeeMonth now = CompanyMonth::Current(Sirket()).Employee(SicilNo());
    TXQuery nearest(nullptr);
    // Needed before the query reads: otherwise a password would come out in its stored form and be
    // copied like that.
    KeepPasswordSecret(nearest);
    // Months are counted as YIL * 12 + AY, so the distance is right across the turn of a year. For
    // March 2024 (24291), December 2023 (24288) is 3 away and May 2024 (24293) is 2 away, so May
    // is taken. Of two months equally near, the earlier wins.
    if (!nearest.RecSQL(Sql(u"SELECT * FROM SICILAY WHERE %1 AND AYICI = 0 ORDER BY ABS(YIL * 12 + AY - %2), YIL, AY",
                            now.ConditionOfEmployee(), now.Number())))
        return;
    for (const QString& column : (CarriedColumns::CopiedColumns + u",ISCI_MEMUR"_s).split(u','))
        set(column, nearest.FieldByName(column)->Value());
    // Has to come after the copy, so that an exclusion that was meant for the nearest month isn't
    // carried into this one.
    for (const QString& column : CarriedColumns::RemissionExclusionColumns.split(u',')) set(column, u"H"_s);
}

void TMirSabitForm::sicil_aylikBeforePost(TObject*) {
    // A new row gets its key just before it is written. ILKISYERI and ILKSICILNO come from the
    // card, where FillAuditColumns has filled them for a new employee, so the card has to be
    // prepared first.
    if (sicil_aylik->State() == TDataSetState::Insert) {
        const auto set = [this](QStringView column, const Variant& value) {
            sicil_aylik->FieldByName(column)->SetValue(value);
        };
        set(u"ISYERI", CurrentCompany());
        set(u"SICILNO", SicilNo());
        set(u"YIL", Yil());
        set(u"AY", Ay());
        set(u"AYICI", 0);
        set(u"ILKISYERI", Text(*MirSabitQ, u"ILKISYERI"));
        set(u"ILKSICILNO", Text(*MirSabitQ, u"ILKSICILNO"));
    }
    if (TField& union_ = *sicil_aylik->FieldByName(u"SENDIKA"); union_.AsString() == u"0") union_.SetAsString({});
}

void TMirSabitForm::sicil_aylik_dsStateChange(TObject*) {
    // The month is stored by the save of the card, in StoreMonth. Unless the card counts as
    // changed too, editing only the month would give no reason to save.
    if (Showing() && sicil_aylik->State() == TDataSetState::Edit) MarkCardAsChanged();
}

// Input in a new row doesn't change the row's state, so it is noticed here.
void TMirSabitForm::sicil_aylik_dsDataChange(TObject*, TField* Field) {
    // Without a Field the event concerns the row as a whole and isn't input. The row of a past
    // month is for reading, so it doesn't count either.
    if (Showing() && Field && !isPastMonth_) MarkCardAsChanged();
}

// Returns the message for the first level with more exempt children than children, or an empty
// text. With ILKOKUL_COCUK 2 and SSK_ILKOKUL_COCUK 3 the message starts with "SGK dan muaf ilkokul
// çocuk adedi". Equal numbers are allowed. The caller shows the text and stops the save.
QString TMirSabitForm::CheckExemptChildren() const {
    for (const Level& level : SchoolLevels)
        for (const auto& [prefix, from] : {std::pair{u"SSK_"_s, u"SGK"_s}, std::pair{u"GV_"_s, u"GV"_s}})
            if (Count(*sicil_aylik, prefix + level.column) > Count(*sicil_aylik, level.column))
                return from + (prefix == u"GV_" ? u" den"_s : u" dan"_s) +
                       u" muaf %1çocuk adedi toplam %1çocuk adedini geçemez"_s.arg(level.name);
    return {};
}

// Keeps the two values that a save compares with: ConfirmLossOfLines needs the old wage code and
// ClearExitOfRehired the old entry date. They must be taken again after each save, or the next one
// would compare with outdated values.
void TMirSabitForm::RememberCodeAndEntry() {
    shownCode_ = Text(*sicil_aylik, u"HESAPKODU");
    shownEntry_ = MirSabitQ->FieldByName(u"GIRISTAR")->AsDateTime();
}

void TMirSabitForm::btnK6111BilgiClick(TObject*) {
    const std::unique_ptr<TForm> information(TK6111Gm10BilgiForm::K6111FormOlustur(this));
    information->ShowModal();
}

// --- Law 6322: three remissions that only the employee month stores ---

std::array<TCheckBox*, 3> TMirSabitForm::Law6322Boxes() const {
    return {cbK6322_TERKIN_isveren, cbK6322_TERKIN_isci, cbK6322_GV_TERKIN};
}

void TMirSabitForm::ReadLaw6322() {
    const QScopedValueRollback filling(isFilling_, true);
    // Only a stored month can hold these remissions. While a new row is being entered, the boxes
    // are unticked and disabled.
    const bool hasMonth = sicil_aylik->State() == TDataSetState::Browse;
    for (TCheckBox* box : Law6322Boxes()) {
        box->SetChecked(hasMonth && IsYes(*sicil_aylik, ColumnOfBox(*box)));
        box->SetEnabled(hasMonth);
    }
}

void TMirSabitForm::Law6322Click(TObject* Sender) {
    const auto& box = dynamic_cast<const TCheckBox&>(*Sender);
    // cbK6322_TERKIN_isci, for example, writes the column K6322_TERKIN_ISCI. ReadLaw6322 sets
    // isFilling_ while it ticks the boxes, so showing a month doesn't write to it.
    if (!isFilling_) sicil_aylik->FieldByName(ColumnOfBox(box))->SetAsString(box.Checked() ? u"E"_s : u"H"_s);
}

// --- Wage code ---

bool TMirSabitForm::ReadWageCode(const QString& code) {
    // The row that was found stays in hesap, where CheckWageCode reads the code as it was defined.
    return hesap->RecSQL(Sql(u"select * from hesap where %1 AND HESAPKODU=%2", Raw(OfMonth()), code));
}

// The database finds a wage code in capital or small letters, but it is stored as it was defined.
void TMirSabitForm::CheckWageCode() {
    TField& code = *sicil_aylik->FieldByName(u"HESAPKODU");
    if (!ReadWageCode(code.AsString())) {
        const QString typed = code.AsString().trimmed();
        ::Refuse(*hesap_kodu,
                 typed.isEmpty()
                     ? GetIdText(EmptyFieldText)
                     : u"%1 hesap kodu bu ay için tanımlı değil. Listeden seçiniz ya da 21 numaralı programda "
                       "tanımlayınız."_s.arg(typed));
    }
    const QString defined = Text(*hesap, u"HESAPKODU");
    // The spelling is corrected only in a row that the clerk has edited already. Otherwise just
    // passing through the field would change the month and, with it, the card.
    if (sicil_aylik->AnyFieldEdited() && code.AsString() != defined) code.SetAsString(defined);
}

// Another wage code has other items, so the month's lines are created again. If they hold values, the clerk must agree
// first.
void TMirSabitForm::ConfirmLossOfLines() const {
    // No question is needed for a new employee, for one who has left, or if the database regards
    // the old and the new code as equal, as with a mere difference in capitals.
    if (IsHiring() || HasLeftBefore() || CompareAsDatabase(Text(*sicil_aylik, u"HESAPKODU"), shownCode_) == 0) return;
    // Lines in which all three amounts are zero hold nothing that the clerk entered, so they may
    // be replaced without asking.
    if (!HasRow(Sql(u"SELECT TIP FROM PUANTAJ WHERE %1 AND SICILNO = %2 AND (DEGER <> 0 OR TUTAR <> 0 OR NETI <> 0)",
                    Raw(OfMonth()), SicilNo())))
        return;
    const QString question =
        u"Hesap kodu değişince personelin bu aya ait puantajı, girilmiş gün ve tutarlarla birlikte silinip yeniden "
        "oluşturulacak. Devam edilsin mi?"_s;
    // MirSabitQBeforePost asks this before BeginSave, so a refusal leaves the database as it was.
    if (!Agrees(question)) Abort();
}

void TMirSabitForm::hesap_koduExit(TObject*) { CheckWageCode(); }

void TMirSabitForm::hesap_kodu_rehberClick(TObject*) {
    PickInto(*hesap_kodu, WageCodeLookup(CompanyMonth::Current(Sirket())));
}
