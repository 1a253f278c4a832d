// Hiring, storing and deleting employees.

#include <QScopedValueRollback>

#include "framework/controls/db_dist_combo.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_image.h"
#include "framework/data/sql.h"
#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "module/records/mir_sabit_form.h"
#include "module/engine/lines/carried_columns.h"
#include "module/common/former_numbers.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"
#include "module/shell/mir_gform_dm.h"
#include "module/shell/refusal.h"
#include "module/shell/save_transaction.h"

namespace {

// FillAuditColumns pads insurance numbers on the left with spaces to this width.
constexpr int InsuranceNumberWidth = 15;

// In the company's first month all of its employees are entered, and most of them were hired long before.
bool IsFirstMonth(const CompanyMonth& month) {
    // The company counts as new if it has no employee month before the given one, whoever the
    // employee is.
    return !HasRow(Sql(u"SELECT AY FROM TBLSICILAY WHERE ISYERI = %1 AND (YIL < %2 OR (YIL = %2 AND AY < %3))",
                       month.company, month.year, month.month));
}

// The values that were entered in a row, to be restored when a save fails after the row was stored.
class EnteredValues {
public:
    // Must be created before the row is posted, because posting ends the insert state and can
    // replace the values.
    explicit EnteredValues(const TDataSet& row) : isNew_(row.State() == TDataSetState::Insert) {
        for (const TField* field : row.Fields()) values_.push_back(field->Value());
    }
    bool AreOfNewRow() const { return isNew_; }
    void RestoreTo(TDataSet& row) const {
        // Values are matched by the position of the field, so this has to be the dataset they were
        // taken from. Only values that differ are set, so the other fields don't count as edited.
        for (TField* field : row.Fields())
            if (const Variant& value = values_[size_t(field->Index())]; value.ToText() != field->Value().ToText())
                field->SetValue(value);
    }

private:
    std::vector<Variant> values_;
    bool isNew_;
};

// The column of the card by whose code the company's wage scale is read. Empty when the company has no scale by codes.
QString ScaleColumn(const TDataSet& company) {
    // A setting of '3' gives KOD3 and 'G' gives GRUP. Any other letter gives an empty name, and
    // SetWageFromScale then reads the scale without a code.
    const char kind = Letter(company, u"UCRETSCALEKOD");
    if (kind >= '1' && kind <= '5') return u"KOD"_s + QLatin1Char(kind);
    return kind == 'G' ? u"GRUP"_s : QString();
}

int CountClosedMonths(const EmployeeMonth& now) {
    return int(ReadNumber(Sql(u"SELECT COUNT(*) FROM SICILAY WHERE %1 AND YIL*12+AY<%2 AND AYICI=0",
                              now.ConditionOfEmployee(), now.Number())));
}

}  // namespace

// --- A new employee ---

void TMirSabitForm::MirSabitQBeforeInsert(TObject*) { giris_tar->SetEnabled(true); }

// Prepares the form for hiring: starting values on the card, emptied details and a new employee
// month. The month row is begun last, when the card is already a new one, so
// sicil_aylikAfterInsert leaves its starting values as they are.
void TMirSabitForm::MirSabitQAfterInsert(TObject*) {
    const auto set = [this](QStringView column, const Variant& value) {
        MirSabitQ->FieldByName(column)->SetValue(value);
    };
    for (const QStringView date : {u"GIRISTAR", u"TERFITARIH", u"BUNYE_GIRTAR"}) set(date, Variant::Date(FirstDay()));
    set(u"IHBAR_VAR", u"E"_s);
    set(u"SSK_DURUM", u"N"_s);
    set(u"SICSSKBELGE", u"01"_s);
    set(u"SICSSKKANUN", u"00000"_s);
    set(u"CINSIYET", u"E"_s);
    set(u"MEDENIHAL", u"B"_s);
    set(u"GOCMEN", u"H"_s);
    set(u"IND_DILEK", u"H"_s);
    set(u"SAKATLIK_DRC", 0);
    set(u"TAHSILI", u"-"_s);

    ShowFirstPage();
    PC_Cocuk->SetActivePage(TS_Cocuk);
    const QScopedValueRollback filling(isFilling_, true);
    // These boxes would otherwise still show the texts of the employee who was on the form before.
    for (TZelEdit* edit : {NEEPosta, NEKisiselEPosta, scrmeslegi, SCR_SENDIKA}) edit->SetText({});
    ResetDetails();
    for (TCheckBox* box : Law6322Boxes()) {
        box->SetChecked(false);
        box->SetEnabled(false);  // until there is a row to store them in
    }
    NIPersonel->SetCode({});
    isPastMonth_ = false;
    BeginMonthRow();
    sicil_aylik_alanlari(true);
    // keepsFocusAfterNumber_ lets a caller begin a new card without the focus jumping back to the
    // number.
    if (!keepsFocusAfterNumber_ && Showing()) FocusNumber();
}

void TMirSabitForm::MirSabitQAfterCancel(TObject*) {
    ShowFirstPage();
    FocusNumber();
}

void TMirSabitForm::ApplyEntryDate() {
    constexpr int outsideMonth = 1392;
    if (!IsHiring()) return;
    const TDateTime entry = MirSabitQ->FieldByName(u"GIRISTAR")->AsDateTime();
    // The entry into the company follows the entry date for a new employee. The clerk can still
    // change it afterwards, as long as he doesn't enter another entry date.
    MirSabitQ->FieldByName(u"BUNYE_GIRTAR")->SetAsDateTime(entry);
    const CompanyMonth month = CompanyMonth::Current();
    // An entry before the month is accepted silently only in the company's first month. With March
    // 2024 open, 10 February 2024 brings the message if the company has older months, and none if
    // it hasn't. The message only informs: the date stays.
    const bool wasHiredBeforeFirstMonth = IsDateSet(entry) && entry < month.FirstDay() && IsFirstMonth(month);
    if (!month.Contains(entry) && !wasHiredBeforeFirstMonth)
        ShowMessageBox(GetIdText(outsideMonth), InformationMessage);
}

// --- Before the card is written ---

void TMirSabitForm::MirSabitQBeforePost(TObject*) {
    // Everything that can refuse or ask comes before BeginSave, so a clerk who declines leaves the
    // database untouched. Keep new checks above that call.
    if (SicilNo().isEmpty()) Abort();
    // Moves input that is still in a control into the month's row, since the checks below read the
    // row.
    if (EditsEmployeeMonth()) sicil_aylik->UpdateRecord();
    CheckCard();
    ConfirmLossOfLines();
    // Kept for MirSabitQAfterPost: once the card is written, it is no longer a new one and
    // IsHiring can't tell.
    wasHired_ = IsHiring();
    hasScaleWage_ = false;
    // The wage of the scale is written into the month's row, so it must be there before
    // CopyMonthToCard carries the month's values to the card.
    SetWageFromScale();
    if (EditsEmployeeMonth()) CopyMonthToCard();
    FillAuditColumns();
    if (!wasHired_) ClearExitOfRehired();
    // The question is asked here and the deletion done inside the save, so the transaction doesn't
    // wait for the clerk's answer.
    const bool deletesMonths = ConfirmDeletingLaterMonths();
    BeginSave(*MirSabitQ, [&] {
        StoreNewCodes();
        // Set up before the card and the month are stored. MirSabitQAfterPost uses it to update
        // the lines once both are.
        changed_.emplace(CompanyMonth::Current(Sirket()).Employee(SicilNo()), Module().GetGlobalQueries());
        if (deletesMonths) TXQuery(nullptr).Execute(u"Delete"_s + FromLaterMonthsSql());
    });
}

void TMirSabitForm::CheckCard() {
    constexpr int noCompanyEntry = 1648;
    constexpr int usedElsewhere = 1614;
    constexpr int noProject = 14612;
    TXQuery query(nullptr);
    CheckIdentity();
    // An empty date counts as zero, so this refuses a missing date of entry into the company.
    if (MirSabitQ->FieldByName(u"BUNYE_GIRTAR")->AsDateTime() <= 0) Refuse(*bunye_tar, noCompanyEntry);
    const QString detail = Text(*MirSabitQ, u"DETAY_KOD").trimmed();
    if (!detail.isEmpty() &&
        !query.RecSQL(Sql(u"select detaykod,PROJE_KODU from detacik where detaykod = %1", detail))) {
        detay_kod->SetFocus();
        RaiseWarning(u"%1 detay kodu tanımlı değil. Listeden seçiniz."_s.arg(detail));
    }
    // Only when the parameter forbids it is a number refused because another company uses it. The
    // check of the current company below always applies.
    if (IsHiring() && MirvalenFlag("AYNISICILEIZINVERME") &&
        query.RecSQL(Sql(u"SELECT SICILNO FROM TBLSICIL WHERE ISYERI<>%1 AND SICILNO=%2", CurrentCompany(), SicilNo())))
        Refuse(*sicil_no, usedElsewhere);
    // The number was free when it was chosen, but another clerk may have stored it since then, so
    // it is looked up again just before the save.
    if (IsHiring() &&
        HasRow(Sql(u"SELECT SICILNO FROM TBLSICIL WHERE ISYERI=%1 AND SICILNO=%2", CurrentCompany(), SicilNo())))
        Refuse(*sicil_no,
               u"%1 numarasını başka bir kullanıcı az önce bir personele verdi. Başka bir numara seçiniz."_s.arg(
                   SicilNo()));
    if (IsHiring() && IsInHistoryOfAnother(CompanyMonth::Current().Employee(SicilNo())))
        Refuse(*sicil_no, FormerNumberWarning(SicilNo()));
    if (Session().Proje_Uygulamasi() == u'E' && EditsEmployeeMonth() &&
        Text(*sicil_aylik, u"PROJEKODU").trimmed().isEmpty())
        Refuse(*Projekodu, noProject);
    if (EditsEmployeeMonth())
        if (const QString refusal = CheckExemptChildren(); !refusal.isEmpty()) {
            ShowMessageBox(refusal, InformationMessage);
            Abort();
        }
    if (EditsEmployeeMonth()) CheckUnion();
    // No wage code is required of someone who had left before, because StoreMonth isn't called for
    // him.
    if (!HasLeftBefore()) CheckWageCode();
}

// If later months exist, the card already has their values, so only what the clerk changes now is copied.
void TMirSabitForm::CopyMonthToCard() {
    const EmployeeMonth now = CompanyMonth::Current(Sirket()).Employee(SicilNo());
    TXQuery stored(nullptr);
    // True only if the employee has a later month and the current one is stored, so that there is
    // something to compare the clerk's input with.
    const bool hasOlderValues = HasRow(Sql(u"SELECT AY FROM SICILAY WHERE %1 AND YIL * 12 + AY > %2",
                                           now.ConditionOfEmployee(), now.Number())) &&
                                stored.RecSQL(Sql(u"SELECT * FROM SICILAY WHERE %1", now.Condition()));
    const auto copy = [&](const QString& columns, const QString& prefix) {
        for (const QString& column : columns.split(u',')) {
            TField& onCard = *MirSabitQ->FieldByName(prefix + column);
            const Variant& value = sicil_aylik->FieldByName(column)->Value();
            // If the stored month holds A and the card already has B from a later month, a month
            // left at A doesn't touch the card. If the clerk changes it to C, the card gets C.
            if (hasOlderValues && value.ToText() == stored.FieldByName(column)->Value().ToText()) continue;
            // Equal values aren't written, so the card isn't changed in columns that stay the
            // same.
            if (value.ToText() != onCard.Value().ToText()) onCard.SetValue(value);
        }
    };
    copy(CarriedColumns::PersonColumns, {});
    // These columns have other names on the card: SSKBELGE of the month, for example, would be
    // SICSSKBELGE there.
    copy(CarriedColumns::PersonColumnsWithSic, u"SIC"_s);
}

void TMirSabitForm::FillAuditColumns() {
    const auto set = [this](QStringView column, const Variant& value) {
        MirSabitQ->FieldByName(column)->SetValue(value);
    };
    const QString user = Session().Zelvar_User_Name();
    if (wasHired_) {
        set(u"ISYERI", CurrentCompany());
        set(u"ILKISYERI", CurrentCompany());
        set(u"ILKSICILNO", SicilNo());
        set(u"ISLETME_KODU", Text(Sirket(), u"ISLETME_KODU"));
    }
    set(wasHired_ ? u"KAYITTAR" : u"UPDATETAR", Variant::Date(Today()));
    set(wasHired_ ? u"KAYITYAPAN" : u"UPDATEYAPAN", user);
    // Values that are still as they were shown aren't written, since another clerk may have changed them.
    const auto change = [&](QStringView column, const QString& text) {
        if (text != Text(*MirSabitQ, column)) set(column, text);
    };
    change(u"EMAIL", NEEPosta->Text().trimmed());
    change(u"KISISELMAIL", NEKisiselEPosta->Text().trimmed());
    // "123" becomes twelve spaces and the three digits. The text is trimmed before it is padded,
    // so a number that already has the right form compares equal and isn't written again. Empty
    // numbers stay empty.
    for (const QStringView number : {u"SSK_NO", u"EMEK_NO"})
        if (const QString text = Text(*MirSabitQ, number).trimmed(); !text.isEmpty())
            change(number, PadLeft(text, InsuranceNumberWidth, u' '));
}

// A new entry date means that the employee re-enters, so his exit is cleared.
void TMirSabitForm::ClearExitOfRehired() {
    // Compared with the date that RememberCodeAndEntry kept. If it hasn't changed, the employee
    // didn't re-enter and his exit stays.
    if (MirSabitQ->FieldByName(u"GIRISTAR")->AsDateTime() == shownEntry_ ||
        !IsDateSet(MirSabitQ->FieldByName(u"CIKISTAR")->AsDateTime()))
        return;
    for (const QStringView column : {u"CIKISTAR", u"AYRILIS_KODU", u"AYRILIS_NEDENI"})
        MirSabitQ->FieldByName(column)->Clear();
}

// --- Wage scale ---

void TMirSabitForm::SetWageFromScale() {
    const QString column = ScaleColumn(Sirket());
    // 'H' switches the scale off. Someone who had left before keeps his wage as it is.
    if (Letter(Sirket(), u"UCRETSCALEKOD") == 'H' || HasLeftBefore()) return;
    const QString company = CurrentCompany();
    // Without a column the condition is left out, and the scale of the company applies to
    // everyone.
    const QString ofCode = column.isEmpty() ? QString() : Sql(u" AND U.KOD=%1", Text(*MirSabitQ, column));
    const QString scale = Sql(u"Select U.* from UCRETSKALA U Where U.isyeri=%1%2 And U.yil=%3 And U.ay=%4", company,
                              Raw(ofCode), Yil(), Ay());
    // A new employee has no years of work yet, so he gets the step for 0 years.
    if (wasHired_) return ApplyWageScale(scale + u" And U.YilSay=0"_s);

    TXQuery stored(nullptr);
    // The card isn't written yet, so the table still holds the old code. The wage of an existing
    // employee is replaced only if the clerk has given him another code. In a company without
    // codes it is never replaced here.
    if (column.isEmpty() ||
        !stored.RecSQL(Sql(u"Select %1 From Sicil where isyeri=%2 And sicilno=%3", Raw(column), company, SicilNo())) ||
        stored.Field(0)->AsString() == Text(*MirSabitQ, column))
        return;
    ShowMessageBox(u"Ücret skalası değiştirildi.Ücret değiştiriliyor."_s, InformationMessage);
    const QString countsFrom(QLatin1Char(Letter(Sirket(), u"HANGIYILSAY", 'G')));
    // Takes the highest step that isn't above the employee's length of service. With steps for 0,
    // 2 and 5 years and a service of 3, the step for 2 years is used.
    ApplyWageScale(
        Sql(u"%1 And U.YilSay=(SELECT MAX(S.YILSAY) FROM UCRETSKALA S WHERE S.ISYERI=U.ISYERI AND S.KOD=U.KOD AND "
            "S.YIL=U.YIL AND S.AY=U.AY AND S.YILSAY<=%2CALISMASURE(%3,%4,%5,%6))",
            Raw(scale), Raw(GetDboPrefix()), company, SicilNo(), countsFrom, SqlDate(FirstDay())));
}

void TMirSabitForm::ApplyWageScale(const QString& select) {
    TXQuery scale(nullptr);
    // A missing row and a wage of zero are treated alike. If the clerk agrees, the save goes on
    // with the wage that is in the month, and hasScaleWage_ stays false.
    const double wage = scale.RecSQL(select) ? Amount(scale, u"UCRET") : 0;
    if (wage == 0) {
        if (!Agrees(u"Ücret skalasından ücret bulunamadı.Kayıt yapılsın mı?"_s)) Abort();
        return;
    }
    const auto set = [this](QStringView column, const Variant& value) {
        sicil_aylik->FieldByName(column)->SetValue(value);
    };
    const bool isNet = IsYes(scale, u"NETANLASMA");
    const int currency = Count(scale, u"DOVIZTIPI");
    // Tells MirSabitQAfterPost to call StoreGrossOfAgreedNet after the lines have been updated.
    hasScaleWage_ = true;
    set(u"UCRET_NEVI", QString(QLatin1Char(Letter(scale, u"UCRETNEVI", 'A'))));
    set(u"NETTENGIT", isNet ? u"E"_s : u"H"_s);
    set(u"DOVIZ_CINSI", currency);
    set(u"DOVIZ_MAAS", currency != 0 ? wage : 0);
    // A wage in foreign currency goes only to DOVIZ_MAAS, and the other two amounts stay as they
    // are. With currency 0 and a wage of 20000, DOVIZ_MAAS becomes 0 and the 20000 goes to NETI if
    // a net wage was agreed, otherwise to UCRETI.
    if (currency == 0) set(isNet ? u"NETI" : u"UCRETI", wage);
}

// --- Months after the exit ---

QString TMirSabitForm::FromLaterMonthsSql() const {
    // Covers the current month too: for March 2024 it finds March to December 2024 and all later
    // years. The check and the deletion put their own beginning before this text, so both concern
    // the same rows.
    return Sql(u" from Sicilay where %1 And Sicilno=%2 And ((ay >= %3 And yil= %4) or (yil>%4))",
               Raw(BuildWorkplaceFilter()), SicilNo(), Ay(), Yil());
}

// Whether there are employee months after the exit that the user may delete. If he doesn't want to delete them, nothing
// is saved.
bool TMirSabitForm::ConfirmDeletingLaterMonths() const {
    constexpr int deletesMonths = 1376;
    if (!HasLeftBefore() || !HasRow(u"Select ay"_s + FromLaterMonthsSql())) return false;
    // Declining stops the whole save, while a user who agrees but lacks the right to delete gets
    // false: the card is then saved and the months remain.
    if (!Agrees(GetIdText(deletesMonths))) Abort();
    return CheckProgramRight(Session().Zelvar_Modul(), Session().Zelvar_Program(), ChangeKind::Delete, false, Yil(),
                             Ay());
}

// --- After the card is written: the rest of the save, in the same transaction ---

void TMirSabitForm::MirSabitQAfterPost(TObject*) {
    // The entered values have to be copied now, before StoreMonth posts the row.
    const EnteredValues month(*sicil_aylik);
    // A month that wasn't being edited, or one shown only for reading, has no input that could be
    // lost.
    const bool enteredMonth = sicil_aylik->State() != TDataSetState::Browse && !isPastMonth_;
    const auto undo = [&] {
        if (!enteredMonth) return;
        const QScopedValueRollback filling(isFilling_, true);
        if (month.AreOfNewRow())
            BeginMonthRow();
        else
            sicil_aylik->FindKey(MonthKey());
        month.RestoreTo(*sicil_aylik);
    };
    // The order matters: the month has to be stored before its lines are updated, and the gross
    // wage is worked out from an agreed net wage only after that. For someone who had left before,
    // only the details are written.
    const auto store = [&] {
        const QScopedValueRollback filling(isFilling_, true);
        if (!HasLeftBefore()) StoreMonth();
        WriteDetails();
        if (!HasLeftBefore()) {
            changed_->UpdateLines();
            if (hasScaleWage_) StoreGrossOfAgreedNet(CompanyMonth::Current(Sirket()).Employee(SicilNo()));
        }
        if (wasHired_) StoreFirstEntry();
    };
    CompleteSave(*MirSabitQ, store, undo);
    // The saved code and entry date are now the ones that the next save compares with.
    RememberCodeAndEntry();
    if (wasHired_) ReportHiring();
    gorevi->ClearItems();
    ShowFirstPage();
    FocusNumber();
}

void TMirSabitForm::StoreMonth() {
    sicil_aylik->Post();
    // Reads the month back after posting, and its wage code with it, so the following steps work
    // with the stored row. If either can't be found, the save is stopped.
    if (!sicil_aylik->FindKey(MonthKey()) || !ReadWageCode(Text(*sicil_aylik, u"HESAPKODU"))) Abort();
}

void TMirSabitForm::StoreFirstEntry() const {
    const QString company = CurrentCompany();
    const QString number = SicilNo();
    // The company and the number are used twice, because for a new employee they are also his
    // first ones. FillAuditColumns writes the same pair to the card.
    TXQuery(nullptr).Execute(
        Sql(u"insert into gircik (isyeri, sicilno, giristar, ilkisyeri, ilksicilno) values (%1,%2,%3,%1,%2)", company,
            number, SqlDate(MirSabitQ->FieldByName(u"GIRISTAR")->AsDateTime())));
}

// --- Deleting ---

void TMirSabitForm::MirSabitQBeforeDelete(TObject*) {
    // The exit date decides how the question is put: for someone without one, it warns that he
    // hasn't left.
    const bool hasLeft = IsDateSet(MirSabitQ->FieldByName(u"CIKISTAR")->AsDateTime());
    QString question = (hasLeft ? u"KAYIT SİLİNECEK EMİN MİSİNİZ?\r\n"_s
                                : u"ÇIKIŞI OLMAYAN PERSONELİN SİLİNECEĞİNDEN EMİN MİSİNİZ?\r\n"_s) +
                       UpperTurkish(GetIdText(154)) + u": "_s + SicilNo() + u"\r\n"_s + UpperTurkish(GetIdText(1099)) +
                       u": "_s + UpperTurkish(NameOf(*MirSabitQ));
    // Payrolls of closed months would be lost too, so their number is named. With 14 such months
    // the question says "14 ay", and if there is no exit date it also advises entering one instead
    // of deleting.
    if (const int months = CountClosedMonths(CompanyMonth::Current().Employee(SicilNo())); months > 0)
        question +=
            u"\r\n\r\nPersonelin kapanmış aylardaki bordroları da (%1 ay) silinir, yılın vergi matrahı "
            "kaybolur. Silinenler geri getirilemez."_s.arg(months) +
            (hasLeft ? QString()
                     : u" Personel işten ayrıldıysa kartını silmeyiniz, çıkışını 192 numaralı programda giriniz."_s);
    if (!Agrees(question)) Abort();
    // Checked after the clerk has agreed, but still before the card is deleted, so a missing right
    // leaves everything in place.
    if (!CheckProgramRight(Session().Zelvar_Modul(), Session().Zelvar_Program(), ChangeKind::Delete, true, Yil(), Ay()))
        Abort();
}

void TMirSabitForm::MirSabitQAfterDelete(TObject*) {
    gorevi->ClearItems();
    ShowFirstPage();
    FocusNumber();
}
