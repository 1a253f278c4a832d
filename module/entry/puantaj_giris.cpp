/*
 * Calculates, stores and grosses up one payroll line from the values in the object's public
 * fields. The single-line operations check the fields, then let FillQuery move line_ to the stored
 * line or a new one and put the values in it. The engine calculates inside line_, and the result
 * is read back from there or posted. Until Post, nothing of this reaches the table. TumBrutlestir
 * doesn't use line_: it hands the whole employee-month to the engine.
 */
#include "module/entry/puantaj_giris.h"

#include "framework/data/conn_transactions.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/lines/line_amounts.h"
#include "module/common/payroll_settings.h"
#include "platform/runtime/string_list.h"

namespace {

void Trace(const QString& text) { WriteDebugInfo(u"MIRVALEN"_s, text); }

}  // namespace

TPuantajGiris::TPuantajGiris() : Isyeri(CurrentCompany()) {
    line_.TableName = u"PUANTAJ"_s;
    // These seven fields identify a payroll line. FillQuery selects by the same seven and fills
    // them in a new line.
    line_.MasterFields()->Append({u"isyeri"_s, u"YIL"_s, u"AY"_s, u"AYICI"_s, u"SICILNO"_s, u"TIP"_s, u"SIRA_NO"_s});
    line_.LockDateFields = u"AY;YIL"_s;
    line_.AfterOpenOpr = aoInsert;
    line_.AfterInsertOpr = aiInsert;
    line_.AfterUpdateOpr = auInsert;
}

// WithTransaction and OnlyDeductedDebts keep their values, too, so a caller sets them once for a
// series of lines.
void TPuantajGiris::Temizle() {
    SicilNo.clear();
    Tip = pgtKazanc;
    SiraNo = 0;
    Deger = Tutar = NetTutar = 0;
}

// An employee number of blanks counts as missing. TumBrutlestir passes false, because it works on
// all lines and needs no item number.
void TPuantajGiris::DegerleriKontrolEt(bool needsLine) const {
    if (SicilNo.trimmed().isEmpty()) RaiseWarning(u"TPuantajGiris.SicilNo değeri geçersiz"_s);
    if (needsLine && SiraNo == 0) RaiseWarning(u"TPuantajGiris.SiraNo değeri geçersiz"_s);
}

// Uses the wage code that the employee has now: it may have been renamed or replaced since `SicilAy` was read.
QString ItemDefinitionSql(const QString& Isyeri, const TDataSet& SicilAy, ItemKey item) {
    // Year and month come from the given row, but AYICI is fixed at 0, so the definition is that
    // of the whole month even if the row belongs to a part of it. The join puts the fields of the
    // item and of its wage code in one row.
    return Sql(
        u"select * from hesapdet \r\nINNER JOIN HESAP ON (HESAP.ISYERI= HESAPDET.ISYERI AND  HESAP.YIL= HESAPDET.YIL "
        "AND HESAP.AY= HESAPDET.AY AND  HESAP.AYICI= HESAPDET.AYICI AND HESAP.HESAPKODU= HESAPDET.HESAPKODU) \r\n "
        "Where HESAPDET.ISYERI=%1\r\nAnd HESAPDET.YIL = %2\r\nAnd HESAPDET.AY = %3\r\nAnd HESAPDET.AYICI = 0\r\nAND "
        "HESAPDET.HESAPKODU=(SELECT S.HESAPKODU FROM SICILAY S WHERE %4)\r\nAND %5",
        Isyeri, Count(SicilAy, u"YIL"), Count(SicilAy, u"AY"), EmployeeMonth::OfRow(SicilAy).Condition(u"S"),
        item.Condition(u"HESAPDET"));
}

bool TPuantajGiris::OpenItem(TXQuery& item, const TXQuery& employeeMonth) const {
    // Found is tested first, because the SQL takes year and month from the employee's row. False
    // means either no such row or no such item in the wage code.
    return employeeMonth.Found() && item.RecSQL(ItemDefinitionSql(Isyeri, employeeMonth, {TipNo(), SiraNo}));
}

// Moves line_ to the stored line or begins a new one, and sets this object's values in it.
void TPuantajGiris::FillQuery(const TXQuery& xqPerGenel) {
    // The line belongs to the company's current month, whatever month the caller has on screen.
    const int year = Count(xqPerGenel, u"SIMDIKIYIL");
    const int month = Count(xqPerGenel, u"SIMDIKIAY");
    const bool found =
        line_.RecSQL(Sql(u"SELECT * FROM PUANTAJ   WHERE (ISYERI =  %1 ) AND  (YIL = %2) AND  (AY =  %3 ) AND  (AYICI "
                         "=  0 ) AND  (SICILNO =  %4 ) AND  (TIP =  %5 ) AND  (SIRA_NO =  %6 )",
                         Isyeri, year, month, SicilNo, TipNo(), SiraNo));
    if (!found) {
        Trace(u"FillQuery - Personel bulunamadı"_s);
        line_.Insert();
        line_.FieldByName(u"ISYERI")->SetAsString(Isyeri);
        line_.FieldByName(u"YIL")->SetAsInteger(year);
        line_.FieldByName(u"AY")->SetAsInteger(month);
        line_.FieldByName(u"AYICI")->SetAsInteger(0);
        line_.FieldByName(u"SICILNO")->SetAsString(SicilNo);
        line_.FieldByName(u"TIP")->SetAsInteger(TipNo());
        line_.FieldByName(u"SIRA_NO")->SetAsInteger(SiraNo);
    }
    Trace(u"FillQuery - Personel sicil no : "_s + SicilNo);
    // Set in a stored line as well as in a new one: a field left at 0 overwrites the stored amount
    // once the line is posted. Posting is left to the caller.
    line_.FieldByName(u"DEGER")->SetAsFloat(Deger);
    line_.FieldByName(u"TUTAR")->SetAsFloat(Tutar);
    line_.FieldByName(u"NETI")->SetAsFloat(NetTutar);
}

// Collects the five rows that the calculation needs besides the line, and raises a warning that
// names the missing one. This happens before FillQuery, so line_ isn't touched for an employee or
// item that can't be calculated.
void TPuantajGiris::TutarHesaplat(const TBordroGlobalQueries& GlobalQueries) {
    DegerleriKontrolEt();
    const TXQuery& company = GlobalQueries.xqPerGenel();
    TXQuery employee(nullptr);
    if (!employee.RecSQL(Sql(u"Select * from sicil where isyeri=%1 and sicilno=%2", Isyeri, SicilNo)))
        RaiseWarning(u"Sicil bilgilerine ulaşılamadı. İş yeri: %1 Sicil: %2"_s.arg(Isyeri, SicilNo));
    const auto employeeMonth = TBordroSicilAy::YeniSicilAyQuery(GlobalQueries, SicilNo, Isyeri);
    const QString code = employeeMonth->Found() ? Text(*employeeMonth, u"HESAPKODU") : QString();
    TXQuery wageCode(nullptr);
    if (!wageCode.RecSQL(Sql(
            u"Select * from hesap where isyeri=%1\r\nAnd YIL = %2\r\nAnd AY = %3\r\nAnd AYICI = 0\r\nAND HESAPKODU=%4",
            Isyeri, Count(company, u"SIMDIKIYIL"), Count(company, u"SIMDIKIAY"), code)))
        RaiseWarning(u"Ücret Hesaplama bilgilerine ulaşılamadı. HesapKodu:"_s + code);
    TXQuery item(nullptr);
    if (!OpenItem(item, *employeeMonth))
        RaiseWarning(u"Ücret Hesaplama detay bilgilerine ulaşılamadı.HesapKodu:%1 Sıra No:%2"_s.arg(code).arg(SiraNo));
    FillQuery(company);
    CalculateLineAmount({line_, item, employee, *employeeMonth, wageCode, company}, Count(company, u"HESAPLANDI") != 0,
                        Count(company, u"HESAPLANACAK"));
    // All three are read back, so the caller sees what the calculation left in the line, not what
    // he passed in.
    Tutar = Amount(line_, u"TUTAR");
    Deger = Amount(line_, u"DEGER");
    NetTutar = Amount(line_, u"NETI");
}

// Stores the values as they are: it neither calculates nor checks that the wage code has the item.
// It begins no transaction, even with WithTransaction on.
void TPuantajGiris::PuantajSakla(const TXQuery& xqPerGenel) {
    DegerleriKontrolEt();
    FillQuery(xqPerGenel);
    line_.Post();
    Trace(u"Puantaj saklama  - sicilno : "_s + SicilNo);
}

double TPuantajGiris::TekBrutlestir(const TBordroGlobalQueries& GlobalQueries, bool Guncelle) {
    DegerleriKontrolEt();
    const auto employeeMonth = TBordroSicilAy::YeniSicilAyQuery(GlobalQueries, SicilNo, Isyeri);
    TXQuery item(nullptr);
    // Leaves before a transaction begins or line_ is touched.
    if (!OpenItem(item, *employeeMonth)) return 0;
    std::optional<ConnTransaction> transaction;
    // Begun before the line is filled and committed after Post, so one transaction covers the
    // whole change. If a step raises an error, Commit isn't reached.
    if (WithTransaction) transaction.emplace(GlobalQueries.xqPerGenel().DataBase());
    FillQuery(GlobalQueries.xqPerGenel());
    GrossUpKYKLine(line_, *employeeMonth, GlobalQueries.Parameters());
    // GrossUpKYKLine leaves the gross in TUTAR of line_. It is read before Post, so the caller
    // gets the same number with or without Guncelle.
    const double gross = Amount(line_, u"TUTAR");
    if (Guncelle) line_.Post();
    if (transaction) transaction->Commit();
    Trace(u"Brütlestirme tamamlandı. - sicilno : "_s + SicilNo);
    return gross;
}

// Tip, SiraNo and the three amounts play no part here: the engine takes the lines of the
// employee-month. The options are those of the form's command for all lines, so both store the
// wage and the nets alike.
void TPuantajGiris::TumBrutlestir(const TBordroGlobalQueries& GlobalQueries) {
    DegerleriKontrolEt(false);
    const auto employeeMonth = TBordroSicilAy::YeniSicilAyQuery(GlobalQueries, SicilNo, Isyeri);
    std::optional<ConnTransaction> transaction;
    if (WithTransaction) transaction.emplace(GlobalQueries.xqPerGenel().DataBase());
    GrossUpAllKYKLines(*employeeMonth, GlobalQueries.Parameters(), {.StoreWage = true, .WriteWageNets = true});
    if (transaction) transaction->Commit();
    Trace(u"Tüm Kazanç/Yardım Brütlestirme tamamlandı. - sicilno : "_s + SicilNo);
}
