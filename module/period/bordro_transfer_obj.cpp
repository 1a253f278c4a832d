#include "module/period/bordro_transfer_obj.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/batch_run.h"
#include "module/common/employee_locks.h"
#include "module/common/former_numbers.h"
#include "module/common/minimum_wage_exemption.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/common/running_rights.h"
#include "module/common/stored_severance_days.h"
#include "module/period/copied_rows.h"
#include "module/period/debt_accounts.h"
#include "module/period/month_carry.h"
#include "module/period/period_rights.h"
#include "module/period/employee_transfer.h"
#include "platform/controls/form.h"

namespace {

enum { NoEmployeeText = 1466, CutMonthText = 1470, StartedText = 1471, UseRecordText = 1796 };

void Log(const QString& text) { WriteInternalLog(u"TRANSFER"_s, u"Personel Transferi "_s + text); }

void CheckCompany(const QString& code, const QString& field, const QString& label) {
    if (code != CurrentCompany() && !HasRow(Sql(u"SELECT ISYERI FROM TBLSIRKET WHERE ISYERI =%1", code)))
        RaiseWarning(u"TBordroTransfer.%1 bulunamadı."_s.arg(field));
    if (code.isEmpty()) RaiseWarning(label + u" boş geçilemez."_s);
}

// Of any company, also one that the session doesn't see.
EmployeeMonth InCurrentMonth(const QString& company, const QString& number) {
    TXQuery row(nullptr);
    row.RecSQL(Sql(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY FROM TBLSIRKET WHERE ISYERI=%1", company.trimmed()));
    return CompanyMonth::Current(row).Employee(number.trimmed());
}

// One transfer, after all has been asked.
struct Move {
    const TBordroTransferObj& asked;
    EmployeeTransfer month;
    TDateTime exit;
    bool FCikmisPersonel;  // the old record was closed before
    bool usesRecord;
    bool cutsMonth;

    void Run() const {
        if (FCikmisPersonel) TakeBackFromDeletedCard(month.from);
        if (usesRecord)
            ReopenCard();
        else
            CopyCard();
        CopyFamily();
        CopyDocuments();
        CopyRows(u"PERSDET1SICIL"_s, usesRecord);
        // His yearly allowances count for severance; the new company has paid none yet.
        CopyRows(u"KIDEMPUA"_s, true);
        CopyRows(u"BORCTAKIP"_s, usesRecord);
        CopyRows(u"BORCTAKIPPH"_s, true);
        // The days of the new month are counted from the entries.
        asked.OnStatusChange(u"GiRÇIK ÇALIŞIYOR"_s);
        if (!FCikmisPersonel) CloseOldRecord();
        OpenNewRecord();
        asked.OnStatusChange(u"SICILAY"_s);
        month.CopyEmployeeMonth();
        ExemptMinimumWage(month.to, month.to.Condition());
        asked.OnStatusChange(u"PUANTAJ"_s);
        month.CreateLines();
        if (cutsMonth) month.CutOldMonth();
        month.CarryOver();
        const YearMonth last = FCikmisPersonel ? YearMonth(month.from) : YearMonth::Of(asked.CikisTarihi);
        if (YearMonth(month.to) > last) month.FindGross();
        HandOverDebts(month.from, month.to);
        month.WriteHistory();
        if (asked.HakEdilenIzinAktar) CarryLeave();
        month.GiveLeave(exit);
    }

    Raw Old() const { return month.from.ConditionOfEmployee(); }
    Raw New() const { return month.to.ConditionOfEmployee(); }
    OtherValues NewKey() const { return {{u"ISYERI"_s, month.to.company}, {u"SICILNO"_s, month.to.employee}}; }

    void CopyRows(const QString& name, bool replaces) const {
        asked.OnStatusChange(name);
        const QString table = u"TBL"_s + name;
        if (replaces) ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), New()));
        ExecuteSql(CopyRowsSql(table, Old(), NewKey(), u"INCKEYNO"));
    }

    void CopyCard() const {
        asked.OnStatusChange(u"SICIL"_s);
        OtherValues others = NewKey();
        others.emplace(u"GIRISTAR"_s, SqlDate(asked.GirisTarihi));
        // A reason that is left would be declared at his next exit.
        for (const QString& column : {u"CIKISTAR"_s, u"AYRILIS_KODU"_s, u"AYRILIS_NEDENI"_s})
            others.emplace(column, Raw(u"NULL"_s));
        if (asked.IlkIsyeriOlarakBelirle) {
            others.emplace(u"ILKISYERI"_s, month.to.company);
            others.emplace(u"ILKSICILNO"_s, month.to.employee);
        }
        ExecuteSql(CopyRowsSql(u"TBLSICIL"_s, Old(), others));
        CopyRows(u"SICILEK"_s, true);
        CopyRows(u"SABITKYK"_s, true);
    }

    // His service goes on from the record that he leaves, not from what he once had here.
    void ReopenCard() const {
        QStringList columns = {u"BUNYE_GIRTAR"_s, u"TERFITARIH"_s, u"EKKIDEMGUNSAY"_s};
        if (!asked.IlkIsyeriOlarakBelirle) columns += {u"ILKISYERI"_s, u"ILKSICILNO"_s};
        QString taken;
        for (const QString& column : columns)
            taken +=
                Sql(u", %1=(SELECT O.%1 FROM TBLSICIL O WHERE %2)", Raw(column), month.from.ConditionOfEmployee(u"O"));
        ExecuteSql(Sql(u"UPDATE TBLSICIL SET GIRISTAR=%1, CIKISTAR=NULL%2 WHERE %3", SqlDate(asked.GirisTarihi),
                       Raw(taken), New()));
        ForgetStoredSeveranceDays(month.to);
    }

    // On SQL Server a family that the new record has, of its own or by the server's doing, stays.
    void CopyFamily() const {
        asked.OnStatusChange(u"ES_COCUK"_s);
        if (IsSqlServer() && HasRow(Sql(u"SELECT TUR FROM ES_COCUK WHERE %1", New()))) return;
        ExecuteSql(Sql(u"DELETE FROM ES_COCUK WHERE %1", New()));
        ExecuteSql(CopyRowsSql(u"ES_COCUK"_s, Old(), NewKey()));
    }

    // The identifier is the only way to what the document management keeps.
    void CopyDocuments() const {
        const auto keyOf = [](const EmployeeMonth& record) { return QString(record.company + u'_' + record.employee); };
        ExecuteSql(Sql(u"INSERT INTO EVRAK (KOD,KULID,%1) SELECT %2,%3,%1 FROM EVRAK WHERE KOD=%4",
                       Raw(u"TABLOTIPI,EVRAKTIPI,ACIKLAMA,DOSYAADI,BILGIBOYUT,BILGI,EVRAKGUID,KAYITTAR"_s),
                       keyOf(month.to), Session().Zelvar_User(), keyOf(month.from)));
    }

    // The row of the entry that the card shows; it is made when it is missing.
    static Raw LatestEntry(const EmployeeMonth& record) {
        const Raw latest(Sql(u"%1 AND GIRISTAR=(SELECT S.GIRISTAR FROM TBLSICIL S WHERE %2)",
                             record.ConditionOfEmployee(), record.ConditionOfEmployee(u"S")));
        if (!HasRow(Sql(u"SELECT GIRISTAR FROM TBLGIRCIK WHERE %1", latest)))
            ExecuteSql(Sql(u"INSERT INTO TBLGIRCIK (%1) SELECT %1 FROM TBLSICIL WHERE %2",
                           Raw(u"ISYERI,SICILNO,GIRISTAR,ILKISYERI,ILKSICILNO,CIKISTAR,AYRILIS_KODU,AYRILIS_NEDENI"_s),
                           record.ConditionOfEmployee()));
        return latest;
    }

    void CloseOldRecord() const {
        const Raw exit(Sql(u"CIKISTAR=%1, AYRILIS_KODU=%2, AYRILIS_NEDENI=%3", SqlDate(asked.CikisTarihi),
                           asked.AyrilisKodu.trimmed(), asked.AyrilisNedeni.trimmed()));
        ExecuteSql(Sql(u"UPDATE TBLGIRCIK SET %1, CALAYRIL_KODU=%2 WHERE %3", exit,
                       asked.CalismaBknCikisNedenKod.trimmed(), LatestEntry(month.from)));
        ExecuteSql(Sql(u"UPDATE TBLSICIL SET %1 WHERE %2", exit, Old()));
        if (month.worksInOld) return;
        KeepSumsOnCard(month.from);
        ExecuteSql(Sql(u"UPDATE TBLPUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1 AND TIP<4", month.from.Condition()));
    }

    void OpenNewRecord() const {
        const QString origin = asked.IlkIsyeriOlarakBelirle
                                   ? Sql(u"ILKISYERI=%1, ILKSICILNO=%2", month.to.company, month.to.employee)
                                   : Sql(u"ESKI_ISYERI=%1, ESKI_SICILNO=%2", month.from.company, month.from.employee);
        ExecuteSql(Sql(u"UPDATE TBLGIRCIK SET CIKISTAR=NULL, %1 WHERE %2", Raw(origin), LatestEntry(month.to)));
    }

    void CarryLeave() const {
        // A month that was closed with his exit has closed his leave, too, and nobody has paid him for it.
        ExecuteSql(Sql(
            u"DELETE FROM SICIZIN WHERE %1 AND NEDENKODU='K' AND BASTAR=%2 AND BITTAR IS NULL AND IZINNEDKOD IS NULL",
            Old(), SqlDate(exit)));
        ExecuteSql(Sql(u"UPDATE SICIZIN SET ISYERI=%1, SICILNO=%2 WHERE %3 AND NEDENKODU IN ('H','I') AND BASTAR>%4",
                       month.to.company, month.to.employee, Old(), SqlDate(exit)));
        const double days = ReadNumber(Sql(u"SELECT SUM(ISGUNU) FROM SICIZIN WHERE NEDENKODU <> 'E' AND %1", Old()));
        if (days <= 0) return;
        const Raw insert{u"INSERT INTO SICIZIN (ISYERI,SICILNO,BASTAR,ISGUNU,NEDENKODU)"_s};
        ExecuteSql(Sql(u"%1 VALUES (%2,%3,%4,%5,'D')", insert, month.to.company, month.to.employee,
                       SqlDate(asked.GirisTarihi), days));
        // As a leaver he would be paid here what he takes along.
        ExecuteSql(
            Sql(u"%1 VALUES (%2,%3,%4,%5,'D')", insert, month.from.company, month.from.employee, SqlDate(exit), -days));
    }
};

}  // namespace

void TakeBackFromDeletedCard(const EmployeeMonth& record) {
    const Raw card = record.ConditionOfEmployee(u"S");
    if (HasRow(Sql(u"SELECT G.SICILNO FROM TBLGIRCIK G, TBLSICIL S WHERE %1 AND G.ESKI_ISYERI=S.ISYERI AND "
                   "G.ESKI_SICILNO=S.SICILNO AND G.GIRISTAR>S.CIKISTAR",
                   card)))
        return;
    // His exit may have been corrected since. What a clerk has entered has an end, and stays.
    ExecuteSql(
        Sql(u"DELETE FROM SICIZIN WHERE %1 AND NEDENKODU='D' AND ISGUNU<0 AND BITTAR IS NULL AND "
            "BASTAR>=(SELECT S.GIRISTAR FROM TBLSICIL S WHERE %2)",
            record.ConditionOfEmployee(), card));
    TakeDebtsBack(record);
}

TBordroTransferObj::TBordroTransferObj(TXQuery& GenelQuery)
    : CikisTarihi(CompanyMonth::Current(GenelQuery).LastDay()),
      GirisTarihi(CikisTarihi + 1),
      FGenelQuery(&GenelQuery) {}

void TBordroTransferObj::Clear() {
    TBordroTransferObj usual(*FGenelQuery);
    usual.OnStatusChange = OnStatusChange;
    *this = usual;
}

bool TBordroTransferObj::Asks(const QString& question, bool otherwise) const {
    return KullaniciOnayIste ? Agrees(question) : otherwise;
}

void TBordroTransferObj::CheckCompanies() const {
    CheckCompany(EskiIsyeri.trimmed(), u"EskiIsyeri"_s, u"Eski işyeri "_s);
    CheckCompany(YeniIsyeri.trimmed(), u"YeniIsyeri"_s, u"Yani işyeri"_s);
    if (YeniSicil.trimmed().isEmpty()) RaiseWarning(u"Yeni sicil no boş geçilemez."_s);
    if (!UserMay(InsertOperation) && !UserMay(EditOperation)) RaiseWarning(u"Bu işlem için yetkiniz yoktur."_s);
    for (const QString& company : {EskiIsyeri.trimmed(), YeniIsyeri.trimmed()}) DemandWorkIn(company, InsertOrEdit);
}

void TBordroTransferObj::CheckMonths() {
    AylarFarkliysaIslemiDurdur =
        !Asks(u"Transfer edilen yeni şirketin ayı,eski şirketinkinden farklı,devam etmek istiyor musunuz?"_s,
              !AylarFarkliysaIslemiDurdur);
    if (AylarFarkliysaIslemiDurdur)
        RaiseWarning(u"Transfer edilen yeni şirketin ayı,eski şirketinkinden farklı olduğu için işlem durduruldu"_s);
}

bool TBordroTransferObj::MayUseRecord() {
    const EmployeeMonth there = InCurrentMonth(YeniIsyeri, YeniSicil);
    const Raw record = there.ConditionOfEmployee();
    TXQuery latest(nullptr);
    if (!latest.RecSQL(Sql(u"SELECT CIKISTAR FROM TBLGIRCIK WHERE %1 ORDER BY GIRISTAR DESC", record)) ||
        !IsDateSet(latest.Field(0)->AsDateTime()))
        RaiseWarning(u"Transfer yapılacak personel mevcut ve çıkış tarihi yok.Öncelikle çıkış tarihi atamalısınız."_s);
    if (GirisTarihi <= latest.Field(0)->AsDateTime())
        RaiseWarning(u"Giriş tarihi, yeni sicil numarasının son çıkış tarihinden sonra olmalıdır."_s);
    // His wage would go to the other one's account.
    if (TXQuery other(nullptr); other.RecSQL(
            Sql(u"SELECT N.ADI, N.SOYADI FROM TBLSICIL N, TBLSICIL O WHERE %1 AND %2 AND NULLIF(N.MERNISNO,'')<>"
                "NULLIF(O.MERNISNO,'')",
                there.ConditionOfEmployee(u"N"), InCurrentMonth(EskiIsyeri, EskiSicil).ConditionOfEmployee(u"O"))))
        RaiseWarning(u"Yeni işyerindeki %1 numaralı kart başka bir personelin: %2. Başka bir numara seçiniz."_s.arg(
            there.employee, NameOf(other)));
    if (HasRow(Sql(u"SELECT AY FROM TBLSICILAY WHERE %1", there.Condition())))
        RaiseWarning(u"Yeni sicil numarasının %1 ayında zaten bordro kaydı var."_s.arg(there.Caption()));
    return MevcutPersoneleKartAcilmasin = Asks(GetIdText(UseRecordText), MevcutPersoneleKartAcilmasin);
}

// All is asked before the transaction begins: other clerks would have to wait for the answers.
bool TBordroTransferObj::Transfer(bool withTransaction) {
    CheckCompanies();
    EmployeeMonth from = InCurrentMonth(EskiIsyeri, EskiSicil);
    const EmployeeMonth to = InCurrentMonth(YeniIsyeri, YeniSicil);
    const CompanyMonth months[] = {from, to};
    if (from.Number() != to.Number()) CheckMonths();

    TXQuery card(nullptr);
    if (!card.RecSQL(Sql(u"SELECT CIKISTAR, GIRISTAR, ADI, SOYADI FROM SICIL WHERE %1", from.ConditionOfEmployee())))
        RaiseWarning(GetIdText(NoEmployeeText));
    const TDateTime leftOn = card.Field(0)->AsDateTime();
    const bool hasLeft = IsDateSet(leftOn);
    if (!hasLeft && CikisTarihi < card.Field(1)->AsDateTime())
        RaiseWarning(u"Çıkış tarihi giriş tarihinden önce olamaz."_s);
    // Of a month that the old company hasn't paid yet, the new one would never get the tax base.
    if (!hasLeft && CikisTarihi > from.LastDay())
        RaiseWarning(u"Çıkış tarihi, eski işyerinin açık ayından (%1) sonra olamaz."_s.arg(from.Caption()));
    if (GirisTarihi <= (hasLeft ? leftOn : CikisTarihi))
        RaiseWarning(u"Yeni işyerine giriş tarihi, eski işyerinden çıkış tarihinden sonra olmalıdır."_s);
    if (!hasLeft) DemandUnlockedCard(from.company, from.employee);
    DemandUnlockedCard(to.company, to.employee);
    if (hasLeft &&
        !Asks(u"%1 %2 işten çıkmış. Transfer etmek istiyor musunuz?"_s.arg(from.employee, NameOf(card)), true))
        return false;
    if (hasLeft && leftOn < from.FirstDay()) static_cast<YearMonth&>(from) = YearMonth::Of(leftOn);

    const bool usesRecord = HasRow(Sql(u"SELECT SICILNO FROM TBLSICIL WHERE %1", to.ConditionOfEmployee()));
    if (usesRecord && !MayUseRecord()) return false;
    if (!usesRecord && IsInServiceOfAnother(to, from)) RaiseWarning(FormerNumberRefusal(to.employee));
    // His debts would be deleted before they are copied.
    if (CompareTextForDb(from.company, to.company) == 0 && CompareTextForDb(from.employee, to.employee) == 0)
        RaiseWarning(u"Personel kendi sicil numarasına transfer edilemez."_s);
    const bool leavesEarly = !hasLeft && from.Contains(CikisTarihi) && CikisTarihi != from.LastDay();
    if (leavesEarly && KullaniciOnayIste)
        CikistaPuantajCikisaGoreAyarla =
            AgreesByEnter(u"%1 %2: "_s.arg(from.employee, NameOf(card)) + GetIdText(CutMonthText));
    const bool cutsMonth = leavesEarly && CikistaPuantajCikisaGoreAyarla;
    // Without his month and its days he would lose the year's tax bases, or go unpaid.
    DemandRight(ChangeKind::Insert, to);
    DemandRight(ChangeKind::Change, to);

    Log(GetIdText(StartedText));
    try {
        std::optional<ConnTransaction> transaction;
        if (withTransaction) transaction.emplace(FGenelQuery->DataBase());
        HoldCompanies({from.company, to.company});
        std::ranges::for_each(months, DemandCurrent);
        // An exit of before is also entered after the old company has opened its next month.
        const bool worksInMonth = hasLeft || CikisTarihi >= from.FirstDay();
        Move{*this, {from, to, worksInMonth}, hasLeft ? leftOn : CikisTarihi, hasLeft, usesRecord, cutsMonth}.Run();
        Log(u" işlemi tamamlandı."_s);
        if (transaction) transaction->Commit();
    } catch (const Exception&) {
        if (withTransaction) PayrollSession().ZelSessionAyarla(true);
        Log(u" işlemi tamamlanamadı."_s);
        throw;
    }
    return true;
}
