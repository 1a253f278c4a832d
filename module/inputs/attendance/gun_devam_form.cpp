/*
 * Edits the rows of GUNDEVAM for the current month, or for one day of it once a date has been
 * typed. Leaving a key field checks what was typed, and each data change runs ShowKeyNames, which
 * shows the names that belong to the row's numbers. Entering the control Golge posts the row;
 * GunDevamQBeforePost then checks it as a whole and files a new row under the month of its date.
 * The listed day, Tar, also supplies the date of new rows.
 */
#include "module/inputs/attendance/gun_devam_form.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/controls/code_name.h"
#include "module/common/employments.h"
#include "module/shell/table_editor_parts.h"
#include "module/inputs/input_windows.h"
#include "framework/data/unsaved_input.h"
#include "module/common/payroll_numbers.h"
#include "module/inputs/attendance/daily_attendance.h"
#include "module/common/account_codes.h"
#include "module/shell/payroll_lookups.h"
#include "platform/runtime/clock.h"

#include "module/inputs/attendance/gun_devam_form.form.inc"

namespace {

const ProgramForm<TGunDevamFrm> registration;

enum TextNo { RatioText = 206, ValueText = 505, OtherMonthText = 1907 };
enum GridColumn { NameColumn = 3, ItemColumn = 5 };

// Stored as the project of new rows when the company does not use projects, since the clerk then
// has no field for it.
const QString NoProject = u"99999999"_s;

QString SicilAdiBul(const QString& number) {
    TXQuery card(nullptr);
    if (!card.RecSQL(Sql(u"Select adi, soyadi from sicil where isyeri=%1 and sicilno=%2", CurrentCompany(), number)))
        return {};
    return NameOf(card);
}

// The unit in which the employee's line of the item counts, such as "(Brüt Saat)".
QString UnitOf(const EmployeeMonth& month, ItemKey item) {
    // The letter in CARPAN selects the text, but for 'U' the unit follows the employee's kind of
    // wage. For example, 'U' with the wage kind 'S' gives the whole of text 162, while 'S' in
    // CARPAN gives text 419 without its first four characters. A letter in neither map gives no
    // unit.
    static const std::map<char, int> ofKinds = {{'A', 417},  {'B', 416}, {'C', 421}, {'E', 428}, {'G', 418},
                                                {'H', 1400}, {'I', 423}, {'K', 426}, {'L', 425}, {'M', 420},
                                                {'O', 422},  {'R', 424}, {'S', 419}, {'T', 429}, {'V', 427}};
    static const std::map<char, int> ofWages = {{'A', 160}, {'G', 161}, {'S', 162}};
    constexpr int letterAndDash = 4;
    TXQuery row(nullptr);
    // HESAPDET is restricted by the company's month alone, so the condition of the base class is
    // named explicitly; the employee belongs to SICILAY.
    if (!row.RecSQL(Sql(u"SELECT D.CARPAN, M.UCRET_NEVI FROM SICILAY M, HESAPDET D WHERE %1 AND %2 AND D.HESAPKODU = "
                        "M.HESAPKODU AND %3",
                        month.Condition(u"M"), month.CompanyMonth::Condition(u"D"), item.Condition(u"D"))))
        return {};
    const bool byWage = Letter(row, u"CARPAN") == 'U';
    const auto& texts = byWage ? ofWages : ofKinds;
    const auto text = texts.find(Letter(row, byWage ? u"UCRET_NEVI" : u"CARPAN", ' '));
    return text == texts.end() ? QString() : u'(' + GetIdText(text->second).mid(byWage ? 0 : letterAndDash) + u')';
}

TTableEditorForm::ColumnValues NewRow() {
    const CompanyMonth month = CompanyMonth::Current();
    TTableEditorForm::ColumnValues row = {{u"ISYERI"_s, month.company},
                                          {u"YIL"_s, month.year},
                                          {u"AY"_s, month.month},
                                          {u"TIP"_s, Earning},
                                          {u"YEDEK5"_s, AttendanceValue}};
    if (!UsesProjects()) row.emplace_back(u"PROJE_KODU"_s, NoProject);
    return row;
}

}  // namespace

void TGunDevamFrm::FormCreate(TObject*) {
    const CompanyMonth month = CompanyMonth::Current();
    if (!UsesProjects()) {
        projekodu->SetDataSource(nullptr);
        for (TControl* control : std::initializer_list<TControl*>{projekodu_L, projekodu, ProjeReh})
            control->SetVisible(false);
        // Relies on the project being the last column of the grid. A column added behind it would
        // be deleted in its place.
        DevamGrid->StrColumns()->Delete(DevamGrid->StrColumns()->Count() - 1);
    }
    SicilReh->LURestriction = Sql(u"ISYERI = %1 AND %2", month.company, HasNotLeftBefore(month.FirstDay()));
    EditTable(
        {.source = GunDevamDS, .select = RowsSql(), .list = DevamGrid, .newRow = NewRow(), .firstField = Sicilno});
    DevamGrid->OnDblClick = [this](TObject*) { deger->SetFocus(); };
}

// The condition on the month stays even when a day is chosen. A date outside the month therefore
// lists only rows that are filed under the current month in spite of their date.
QString TGunDevamFrm::RowsSql() const {
    const QString ofMonth = Sql(u"Select * from gundevam where %1", CompanyMonth::Current().ConditionOfAllParts());
    return Tar > 0 ? ofMonth + Sql(u" And tarih=%1", SqlDate(Tar)) : ofMonth;
}

// --- Key fields ---

void TGunDevamFrm::PanTarihExit(TObject*) {
    const TDateTime day = DateIn(Tarih->TypedKey());
    if (day == 0 || day == Tar) return;
    // Stands before any change, so if the record may not be left, the old day and its list remain.
    if (!MayLeaveRecord(*GunDevamQ)) Abort();
    // If the clerk only passes through the date of a stored row, that row stays shown.
    std::vector<Variant> shown;
    if (!IsNewRow() && GunDevamQ->FieldByName(u"TARIH")->AsDateTime() == day)
        for (const QString& column : GunDevamQ->MasterFields()->ToList())
            shown.push_back(GunDevamQ->FieldByName(column)->Value());
    // Has to precede ShowRows, because RowsSql reads it. The key values were copied above for the
    // same reason: the reload replaces the rows, and FindKey then returns to the one that was
    // shown.
    Tar = day;
    ShowRows(RowsSql(), NewRow());
    if (!shown.empty()) GunDevamQ->FindKey(shown);
}

// Sets the date only if the new row has none: the listed day or, when the whole month is listed,
// today.
void TGunDevamFrm::GunDevamQAfterInsert(TObject*) {
    TField& day = *GunDevamQ->FieldByName(u"TARIH");
    if (!IsDateSet(day.AsDateTime())) day.SetAsDateTime(Tar > 0 ? Tar : Today());
}

// An empty number passes, so the clerk can leave the field without choosing anyone. A typed one
// must belong to somebody who had not left before the first day of the month, the same limit that
// the lookup applies.
void TGunDevamFrm::SicilnoExit(TObject*) {
    const CompanyMonth month = CompanyMonth::Current();
    const QString number = Sicilno->TypedKey();
    if (!number.isEmpty() &&
        !HasRow(Sql(u"Select sicilno from sicilayotr where %1 And %2", month.Employee(number).ConditionOfAllParts(),
                    HasNotLeftBefore(month.FirstDay(), u"CIKISTARIHI"))))
        RefuseQuietly(*Sicilno, u"Bu ay çalışanlar arasında %1 sicil numaralı personel yok."_s.arg(number));
}

void TGunDevamFrm::KYGrupChange(TObject*) {
    // ShowKeyNames sets this radio group itself. Without the flag, showing a row would count as
    // the clerk choosing a kind.
    if (isShowing_) return;
    // Runs even if ChooseKeyPart throws, so the group then returns to the kind that the row really
    // has.
    const auto shows = qScopeGuard([this] { ShowKeyNames(); });
    ChooseKeyPart(u"TIP"_s, KYGrup->ItemIndex() + 1);
}

// The button doesn't take the focus, so it is moved to the item's number. A typed employee number only counts when its
// field is left.
void TGunDevamFrm::KyRehClick(TObject*) {
    SiraNo->SetFocus();
    // If the focus did not arrive, the field being left has kept it, and the list would open for
    // an employee not yet accepted.
    if (ActiveControl() != SiraNo) return;
    const EmployeeMonth month = CompanyMonth::Current().Employee(Text(*GunDevamQ, u"SICILNO"));
    // Offers only items of the chosen kind that occur in the employee's payroll lines of this
    // month, as GunDevamQBeforePost requires.
    PickInto(*SiraNo,
             {.table = u"kykm_ad"_s,
              .columns = {{u"sira_no"_s, u"Sıra No"_s}, {u"kykm_adi"_s, u"İsim"_s}},
              .title = u"Kazanç/Yardım Rehberi"_s,
              .restriction = Sql(u" tip = %1 and sira_no in (select sira_no from puantaj where %2 and tip = %1)",
                                 Count(*GunDevamQ, u"TIP"), month.Condition())});
}

void TGunDevamFrm::CheckDetailCode(const QString& code) {
    if (!HasRow(Sql(u"Select detaykod from detacik where detaykod=%1", code)))
        RefuseQuietly(*DetayKod, u"Böyle bir detay kodu yok: "_s + code);
}

void TGunDevamFrm::DetayKodExit(TObject*) {
    // An empty code may be left here; GunDevamQBeforePost checks whatever the row holds in the
    // end.
    if (!DetayKod->TypedKey().isEmpty()) CheckDetailCode(DetayKod->TypedKey());
}

void TGunDevamFrm::ProjeRehClick(TObject*) { SetControlText(projekodu, PickProject(CurrentSirket())); }

// --- Names and captions ---

void TGunDevamFrm::GunDevamDSDataChange(TObject*, TField*) { ShowKeyNames(); }

void TGunDevamFrm::ShowKeyNames() {
    if (!GunDevamQ->Active()) return;
    const EmployeeMonth month = CompanyMonth::Current(CurrentSirket()).Employee(Text(*GunDevamQ, u"SICILNO"));
    const ItemKey item = ItemKey::OfRow(*GunDevamQ);
    const QScopedValueRollback showing(isShowing_, true);
    // Kinds count from 1 and the buttons from 0, so kind 1 selects button 0. For a kind that is
    // not pay no button is selected.
    KYGrup->SetItemIndex(IsPay(item.kind) ? item.kind - 1 : -1);
    Adi->SetText(SicilAdiBul(month.employee));
    const std::optional<QString> name = item.Name();
    KyIsim->SetText(name ? *name + UnitOf(month, item) : QString());
}

void TGunDevamFrm::TutarOran_RGChange(TObject*) {
    deger_L->SetCaption(GetIdText(TutarOran_RG->Value().toInt() == AttendanceRatio ? RatioText : ValueText));
}

void TGunDevamFrm::DevamGridWriteData(int Row) {
    const TXQuery& row = *DevamGrid->GridQuery();
    DevamGrid->SetCells(NameColumn, Row, SicilAdiBul(Text(row, u"SICILNO")));
    DevamGrid->SetCells(ItemColumn, Row, ItemKey::OfRow(row).Name().value_or(QString()));
}

// --- Storing ---

void TGunDevamFrm::GolgeEnter(TObject*) {
    // After a failed post the focus would remain on Golge, and the clerk could not enter it again
    // to retry. If a refusal has already moved the focus to the faulty field, it stays there.
    const auto leaves = qScopeGuard([this] {
        if (ActiveControl() == Golge) deger->SetFocus();
    });
    try {
        GunDevamQ->Post();
    } catch (const EAbort&) {
        // Handlers are tried in order, so these two must stand before the general one, which would
        // put its text about day types in front of their message.
        throw;
    } catch (const EZelvarWarning&) {
        throw;
    } catch (const Exception& error) {
        Refuse(*deger, u"Tek bir SGK gün tipine ait bütün devam bilgilerinin değer oran tipi ortak olmalıdır.\r\n"_s +
                           error.Message());
    }
    Tarih->SetFocus();
}

void TGunDevamFrm::GunDevamQBeforePost(TObject*) {
    const CompanyMonth month = CompanyMonth::Current();
    const TDateTime day = GunDevamQ->FieldByName(u"TARIH")->AsDateTime();
    // Only new rows are checked. A stored row may have been carried over from an earlier month with its old date.
    const bool isOfOtherMonth = IsNewRow() && !month.Contains(day);
    // With the setting on, a new row may lie in another month.
    if (isOfOtherMonth && !GetSetting_GUNDEVAMSILINMESIN()) Refuse(*Tarih, OtherMonthText);
    const ItemKey item = ItemKey::OfRow(*GunDevamQ);
    // Without such a line, SumAttendanceValues would have nowhere to write the value and could
    // only leave a note.
    if (!item.Name() || !HasRow(Sql(u"SELECT TIP FROM PUANTAJ WHERE %1",
                                    LineCondition(month.Employee(Text(*GunDevamQ, u"SICILNO")), item))))
        RefuseQuietly(*SiraNo, MissingLineText(item));
    CheckDetailCode(Text(*GunDevamQ, u"DETAYKODU"));
    if (!IsNewRow()) return;
    // Replaces the current month set by NewRow: with May as the current month, a row dated 3 April
    // gets 4 in AY. Stored rows have returned above and keep their month, whatever their date.
    GunDevamQ->FieldByName(u"YIL")->SetAsInteger(YearMonth::Of(day).year);
    GunDevamQ->FieldByName(u"AY")->SetAsInteger(YearMonth::Of(day).month);
}

#include "moc_gun_devam_form.cpp"
