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
#include "module/common/row_dates.h"
#include "module/common/row_texts.h"
#include "module/common/running_rights.h"
#include "module/common/stored_severance_days.h"
#include "module/engine/days/leave_days.h"
#include "module/period/copied_rows.h"
#include "module/period/debt_accounts.h"
#include "module/period/month_carry.h"
#include "module/period/period_rights.h"
#include "module/period/employee_transfer.h"
#include "module/records/automatic_leave.h"
#include "platform/controls/form.h"

namespace {

// The values that remove an exit from a card, so that the next exit doesn't get its reason and notice setting.
const OtherValues NoExit = {{u"CIKISTAR"_s, Raw(u"NULL"_s)},
                            {u"AYRILIS_KODU"_s, Raw(u"NULL"_s)},
                            {u"AYRILIS_NEDENI"_s, Raw(u"NULL"_s)},
                            {u"IHBAR_VAR"_s, 'E'}};

enum { NoEmployeeText = 1466, CutMonthText = 1470, StartedText = 1471, ReuseCardText = 1796 };

void Log(const QString& text) { WriteInternalLog(u"TRANSFER"_s, u"Personel Transferi "_s + text); }

void CheckCompany(const QString& code, const QString& field, const QString& label) {
    if (code != CurrentCompany() && !HasRow(Sql(u"SELECT ISYERI FROM TBLSIRKET WHERE ISYERI =%1", code)))
        RaiseWarning(u"TBordroTransfer.%1 bulunamadı."_s.arg(field));
    if (code.isEmpty()) RaiseWarning(label + u" boş geçilemez."_s);
}

// The employee in the current month of `company`, which needn't be one that the session sees.
EmployeeMonth InCurrentMonth(const QString& company, const QString& number) {
    TXQuery row(nullptr);
    row.RecSQL(Sql(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY FROM TBLSIRKET WHERE ISYERI=%1", company.trimmed()));
    return CompanyMonth::Current(row).Employee(number.trimmed());
}

// Carries out one transfer after the user has answered all questions.
struct ConfirmedTransfer {
    const TBordroTransferObj& options;
    EmployeeTransfer payroll;
    TDateTime exit;
    bool FCikmisPersonel;  // the old card had an exit date before the transfer
    bool reusesCard;
    bool cutsOldMonth;

    void Run() const {
        if (FCikmisPersonel) RestoreLeaveAndDebts(payroll.from);
        if (reusesCard) {
            if (!IsHRLeaveModuleOn()) DeleteLeaveEarnedWhileAway();
            ReopenCard();
        } else {
            CopyCard();
        }
        CopyFamily();
        CopyDocuments();
        CopyRows(u"PERSDET1SICIL"_s, reusesCard);
        // Severance pay counts the yearly allowances of the old company, since the new one has paid none yet.
        CopyRows(u"KIDEMPUA"_s, true);
        CopyRows(u"BORCTAKIP"_s, reusesCard);
        CopyRows(u"BORCTAKIPPH"_s, true);
        // The employments are stored first, since the days of the new month are counted from them.
        options.OnStatusChange(u"GiRÇIK ÇALIŞIYOR"_s);
        if (!FCikmisPersonel) CloseOldEmployment();
        OpenNewEmployment();
        options.OnStatusChange(u"SICILAY"_s);
        payroll.CopyEmployeeMonth();
        ExemptMinimumWage(payroll.to, payroll.to.Condition());
        options.OnStatusChange(u"PUANTAJ"_s);
        payroll.CreateLines();
        if (cutsOldMonth) payroll.RemoveDaysAfterExit();
        payroll.CarryYearSums();
        if (YearMonth(payroll.to) > YearMonth::Of(exit)) payroll.CalculateGrossOfNet();
        HandOverDebts(payroll.from, payroll.to);
        payroll.WriteHistory();
        if (!IsHRLeaveModuleOn()) MoveLeaveAfterExit();
        if (options.HakEdilenIzinAktar) CarryEarnedLeave();
        payroll.AddEarnedLeave(exit);
    }

    Raw OfOldCard() const { return payroll.from.ConditionOfEmployee(); }
    Raw OfNewCard() const { return payroll.to.ConditionOfEmployee(); }
    OtherValues KeyOfNewCard() const {
        return {{u"ISYERI"_s, payroll.to.company}, {u"SICILNO"_s, payroll.to.employee}};
    }

    void CopyRows(const QString& name, bool deletesExisting) const {
        options.OnStatusChange(name);
        const QString table = u"TBL"_s + name;
        if (deletesExisting) ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), OfNewCard()));
        ExecuteSql(CopyRowsSql(table, OfOldCard(), KeyOfNewCard()));
    }

    void CopyCard() const {
        options.OnStatusChange(u"SICIL"_s);
        OtherValues others = KeyOfNewCard();
        others.emplace(u"GIRISTAR"_s, SqlDate(options.GirisTarihi));
        others.insert(NoExit.begin(), NoExit.end());
        if (options.IlkIsyeriOlarakBelirle) {
            others.emplace(u"ILKISYERI"_s, payroll.to.company);
            others.emplace(u"ILKSICILNO"_s, payroll.to.employee);
        }
        ExecuteSql(CopyRowsSql(u"TBLSICIL"_s, OfOldCard(), others));
        CopyRows(u"SICILEK"_s, true);
        CopyRows(u"SABITKYK"_s, true);
    }

    // If an old card of the employee in the new company is used again, its exit is removed. Earned leave that was added
    // after this exit would then count, so it is deleted.
    void DeleteLeaveEarnedWhileAway() const {
        for (const TXQuery& card : Rows(Sql(u"SELECT CIKISTAR FROM TBLSICIL WHERE %1", OfNewCard())))
            if (const TDateTime left = StoredDay(card, u"CIKISTAR"); IsDateSet(left))
                DeleteEarnedLeave(payroll.to, left + 1, options.GirisTarihi - 1);
    }

    // The employee's service continues from the old card, so its service dates replace those of his earlier employment
    // here.
    void ReopenCard() const {
        QStringList columns = {u"BUNYE_GIRTAR"_s, u"TERFITARIH"_s, u"EKKIDEMGUNSAY"_s};
        if (!options.IlkIsyeriOlarakBelirle) columns += {u"ILKISYERI"_s, u"ILKSICILNO"_s};
        QStringList assignments = {Sql(u"GIRISTAR=%1", SqlDate(options.GirisTarihi))};
        for (const auto& [column, value] : NoExit) assignments.append(Sql(u"%1=%2", Raw(column), value));
        for (const QString& column : columns)
            assignments.append(
                Sql(u"%1=(SELECT O.%1 FROM TBLSICIL O WHERE %2)", Raw(column), payroll.from.ConditionOfEmployee(u"O")));
        ExecuteSql(Sql(u"UPDATE TBLSICIL SET %1 WHERE %2", Raw(assignments.join(u", ")), OfNewCard()));
        ForgetStoredSeveranceDays(payroll.to);
    }

    // On SQL Server, family rows that the new card already has are kept, whether they were entered or created by the
    // server.
    void CopyFamily() const {
        options.OnStatusChange(u"ES_COCUK"_s);
        if (IsSqlServer() && HasRow(Sql(u"SELECT TUR FROM ES_COCUK WHERE %1", OfNewCard()))) return;
        ExecuteSql(Sql(u"DELETE FROM ES_COCUK WHERE %1", OfNewCard()));
        ExecuteSql(CopyRowsSql(u"ES_COCUK"_s, OfOldCard(), KeyOfNewCard()));
    }

    // EVRAKGUID is copied too, since only this identifier leads to the file in the document management.
    void CopyDocuments() const {
        const auto keyOf = [](const EmployeeMonth& card) { return QString(card.company + u'_' + card.employee); };
        ExecuteSql(Sql(u"INSERT INTO EVRAK (KOD,KULID,%1) SELECT %2,%3,%1 FROM EVRAK WHERE KOD=%4",
                       Raw(u"TABLOTIPI,EVRAKTIPI,ACIKLAMA,DOSYAADI,BILGIBOYUT,BILGI,EVRAKGUID,KAYITTAR"_s),
                       keyOf(payroll.to), Session().Zelvar_User(), keyOf(payroll.from)));
    }

    // The condition for the employment whose entry date is on the card. Creates its row in TBLGIRCIK when it is
    // missing.
    static Raw LatestEmploymentCondition(const EmployeeMonth& card) {
        const Raw latest(Sql(u"%1 AND GIRISTAR=(SELECT S.GIRISTAR FROM TBLSICIL S WHERE %2)",
                             card.ConditionOfEmployee(), card.ConditionOfEmployee(u"S")));
        if (!HasRow(Sql(u"SELECT GIRISTAR FROM TBLGIRCIK WHERE %1", latest)))
            ExecuteSql(Sql(u"INSERT INTO TBLGIRCIK (%1) SELECT %1 FROM TBLSICIL WHERE %2",
                           Raw(u"ISYERI,SICILNO,GIRISTAR,ILKISYERI,ILKSICILNO,CIKISTAR,AYRILIS_KODU,AYRILIS_NEDENI"_s),
                           card.ConditionOfEmployee()));
        return latest;
    }

    void CloseOldEmployment() const {
        const Raw exit(Sql(u"CIKISTAR=%1, AYRILIS_KODU=%2, AYRILIS_NEDENI=%3", SqlDate(options.CikisTarihi),
                           options.AyrilisKodu.trimmed(), options.AyrilisNedeni.trimmed()));
        ExecuteSql(Sql(u"UPDATE TBLGIRCIK SET %1, CALAYRIL_KODU=%2 WHERE %3", exit,
                       options.CalismaBknCikisNedenKod.trimmed(), LatestEmploymentCondition(payroll.from)));
        ExecuteSql(Sql(u"UPDATE TBLSICIL SET %1 WHERE %2", exit, OfOldCard()));
        if (payroll.worksInOldMonth) return;
        CopyLastMonthToCard(payroll.from);
        ExecuteSql(Sql(u"UPDATE TBLPUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1 AND TIP<4", payroll.from.Condition()));
    }

    void OpenNewEmployment() const {
        const QString origin =
            options.IlkIsyeriOlarakBelirle
                ? Sql(u"ILKISYERI=%1, ILKSICILNO=%2", payroll.to.company, payroll.to.employee)
                : Sql(u"ESKI_ISYERI=%1, ESKI_SICILNO=%2", payroll.from.company, payroll.from.employee);
        ExecuteSql(Sql(u"UPDATE TBLGIRCIK SET CIKISTAR=NULL, %1 WHERE %2", Raw(origin),
                       LatestEmploymentCondition(payroll.to)));
    }

    // Moves leave that includes the employee's first day in the new company to his new card. With `HakEdilenIzinAktar`,
    // it also moves later leave and the leave that was earned after the exit.
    void MoveLeaveAfterExit() const {
        SplitLeaveAtExit(payroll.from, exit);
        const SqlDate entry(options.GirisTarihi);
        const Raw isTaken{Sql(u"NEDENKODU='I' AND COALESCE(IZINNEDKOD,'')<>'CMT' AND BITTAR>%1", entry)};
        const Raw condition{options.HakEdilenIzinAktar ? Sql(u"(NEDENKODU='H' OR IZINNEDKOD='CMT' OR (%1))", isTaken)
                                                       : Sql(u"%1 AND BASTAR<=%2", isTaken, entry)};
        ExecuteSql(Sql(u"UPDATE SICIZIN SET ISYERI=%1, SICILNO=%2 WHERE %3 AND BASTAR>%4 AND %5", payroll.to.company,
                       payroll.to.employee, OfOldCard(), SqlDate(exit), condition));
        CountLeaveAfterExit(payroll.to, exit);
    }

    void CarryEarnedLeave() const {
        // If the month of the employee's exit has been closed, his leave balance was closed with it, but not paid out.
        // Deletes that closing entry.
        ExecuteSql(Sql(
            u"DELETE FROM SICIZIN WHERE %1 AND NEDENKODU='K' AND BASTAR=%2 AND BITTAR IS NULL AND IZINNEDKOD IS NULL",
            OfOldCard(), SqlDate(exit)));
        const double days = ReadNumber(
            Sql(u"SELECT SUM(ISGUNU) FROM SICIZIN WHERE NEDENKODU <> 'E' AND %1 AND NOT (NEDENKODU='I' AND BASTAR>%2)",
                OfOldCard(), SqlDate(exit)));
        if (days <= 0) return;
        const Raw insert{u"INSERT INTO SICIZIN (ISYERI,SICILNO,BASTAR,ISGUNU,NEDENKODU)"_s};
        ExecuteSql(Sql(u"%1 VALUES (%2,%3,%4,%5,'D')", insert, payroll.to.company, payroll.to.employee,
                       SqlDate(options.GirisTarihi), days));
        // Takes the transferred days off the old card, or the old company would also pay for them as a leaver's leave.
        ExecuteSql(Sql(u"%1 VALUES (%2,%3,%4,%5,'D')", insert, payroll.from.company, payroll.from.employee,
                       SqlDate(exit), -days));
    }
};

}  // namespace

void RestoreLeaveAndDebts(const EmployeeMonth& oldCard) {
    const Raw card = oldCard.ConditionOfEmployee(u"S");
    // With `IlkIsyeriOlarakBelirle` the new entry doesn't name the old card, so the identity number finds it.
    if (HasRow(Sql(u"SELECT G.SICILNO FROM TBLGIRCIK G, TBLSICIL N, TBLSICIL S WHERE %1 AND G.GIRISTAR>S.GIRISTAR AND "
                   "N.ISYERI=G.ISYERI AND N.SICILNO=G.SICILNO AND ((G.ESKI_ISYERI=S.ISYERI AND "
                   "G.ESKI_SICILNO=S.SICILNO) OR NULLIF(N.MERNISNO,'')=S.MERNISNO OR "
                   "NULLIF(N.YABANCIKIMLIKNO,'')=S.YABANCIKIMLIKNO)",
                   card)))
        return;
    // The exit date may have been corrected since the transfer, so any date since the entry matches. Rows that a clerk
    // has entered have an end date and stay.
    ExecuteSql(
        Sql(u"DELETE FROM SICIZIN WHERE %1 AND NEDENKODU='D' AND ISGUNU<0 AND BITTAR IS NULL AND "
            "BASTAR>=(SELECT S.GIRISTAR FROM TBLSICIL S WHERE %2)",
            oldCard.ConditionOfEmployee(), card));
    RestoreDebts(oldCard);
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

bool TBordroTransferObj::AskUserOr(const QString& question, bool unaskedAnswer) const {
    return KullaniciOnayIste ? Agrees(question) : unaskedAnswer;
}

void TBordroTransferObj::CheckCompanies() const {
    CheckCompany(EskiIsyeri.trimmed(), u"EskiIsyeri"_s, u"Eski işyeri "_s);
    CheckCompany(YeniIsyeri.trimmed(), u"YeniIsyeri"_s, u"Yani işyeri"_s);
    if (YeniSicil.trimmed().isEmpty()) RaiseWarning(u"Yeni sicil no boş geçilemez."_s);
    if (!UserMay(InsertOperation) && !UserMay(EditOperation)) RaiseWarning(u"Bu işlem için yetkiniz yoktur."_s);
    for (const QString& company : {EskiIsyeri.trimmed(), YeniIsyeri.trimmed()})
        DemandRightToWorkIn(company, InsertOrEdit);
}

void TBordroTransferObj::CheckMonths() {
    AylarFarkliysaIslemiDurdur =
        !AskUserOr(u"Transfer edilen yeni şirketin ayı,eski şirketinkinden farklı,devam etmek istiyor musunuz?"_s,
                   !AylarFarkliysaIslemiDurdur);
    if (AylarFarkliysaIslemiDurdur)
        RaiseWarning(u"Transfer edilen yeni şirketin ayı,eski şirketinkinden farklı olduğu için işlem durduruldu"_s);
}

bool TBordroTransferObj::MayReuseCard() {
    const EmployeeMonth newCard = InCurrentMonth(YeniIsyeri, YeniSicil);
    const Raw ofNewCard = newCard.ConditionOfEmployee();
    TXQuery latest(nullptr);
    if (!latest.RecSQL(Sql(u"SELECT CIKISTAR FROM TBLGIRCIK WHERE %1 ORDER BY GIRISTAR DESC", ofNewCard)) ||
        !IsDateSet(latest.Field(0)->AsDateTime()))
        RaiseWarning(u"Transfer yapılacak personel mevcut ve çıkış tarihi yok.Öncelikle çıkış tarihi atamalısınız."_s);
    if (GirisTarihi <= latest.Field(0)->AsDateTime())
        RaiseWarning(
            u"Bu sicil numarasıyla yeni işyerinde daha önce çalışılmış. Yeni giriş tarihi, o çalışmanın çıkış "
            "tarihinden sonra olmalıdır."_s);
    // Refuses a card that belongs to another person, since the wage would be paid to that person's account.
    if (TXQuery other(nullptr); other.RecSQL(
            Sql(u"SELECT N.ADI, N.SOYADI FROM TBLSICIL N, TBLSICIL O WHERE %1 AND %2 AND %3<>%4",
                newCard.ConditionOfEmployee(u"N"), InCurrentMonth(EskiIsyeri, EskiSicil).ConditionOfEmployee(u"O"),
                IdentityNumberExpression(u"N"_s), IdentityNumberExpression(u"O"_s))))
        RaiseWarning(u"Yeni işyerinde %1 sicil numarası başka bir personele ait (%2). Başka bir numara seçiniz."_s.arg(
            newCard.employee, NameOf(other)));
    if (HasRow(Sql(u"SELECT AY FROM TBLSICILAY WHERE %1", newCard.Condition())))
        RaiseWarning(
            u"Yeni işyerinde bu sicil numarasının %1 ayında zaten puantajı var. Başka bir numara seçiniz."_s.arg(
                newCard.Caption()));
    return MevcutPersoneleKartAcilmasin = AskUserOr(GetIdText(ReuseCardText), MevcutPersoneleKartAcilmasin);
}

// All questions are asked before the transaction begins, so that other clerks needn't wait for the answers.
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
    if (hasLeft &&
        !AskUserOr(u"%1 %2 işten çıkmış. Transfer etmek istiyor musunuz?"_s.arg(from.employee, NameOf(card)), true))
        return false;
    if (!hasLeft && CikisTarihi < card.Field(1)->AsDateTime())
        RaiseWarning(u"Çıkış tarihi giriş tarihinden önce olamaz."_s);
    // The exit may not lie after the old company's open month: the new company would never get the tax base of a month
    // that hasn't been paid yet.
    const TDateTime exit = hasLeft ? leftOn : CikisTarihi;
    if (exit > from.LastDay())
        RaiseWarning(u"Çıkış tarihi, eski işyerinin açık ayından (%1) sonra olamaz."_s.arg(from.Caption()));
    if (GirisTarihi <= exit)
        RaiseWarning(u"Yeni işyerine giriş tarihi, eski işyerinden çıkış tarihinden sonra olmalıdır."_s);
    if (!hasLeft) DemandUnlockedCard(from.company, from.employee);
    DemandUnlockedCard(to.company, to.employee);
    // An employee who left in an earlier month still has a row in the open month if his exit was recorded late. If he
    // has none, the month of his exit is used.
    if (exit < from.FirstDay() && !HasRow(Sql(u"SELECT AY FROM TBLSICILAY WHERE %1", from.Condition())))
        static_cast<YearMonth&>(from) = YearMonth::Of(exit);

    const bool reusesCard = HasRow(Sql(u"SELECT SICILNO FROM TBLSICIL WHERE %1", to.ConditionOfEmployee()));
    if (reusesCard && !MayReuseCard()) return false;
    if (!reusesCard && IsInHistoryOfAnother(to, from)) RaiseWarning(FormerNumberWarning(to.employee));
    // A transfer to the same card would delete the employee's debts before copying them.
    if (CompareTextForDb(from.company, to.company) == 0 && CompareTextForDb(from.employee, to.employee) == 0)
        RaiseWarning(
            u"Personel kendi sicil numarasına transfer edilemez. Başka bir işyeri ya da sicil numarası giriniz."_s);
    const bool leavesEarly = !hasLeft && from.Contains(CikisTarihi) && CikisTarihi != from.LastDay();
    if (leavesEarly && KullaniciOnayIste)
        CikistaPuantajCikisaGoreAyarla =
            AgreesByDefault(u"%1 %2: "_s.arg(from.employee, NameOf(card)) + GetIdText(CutMonthText));
    const bool cutsOldMonth = leavesEarly && CikistaPuantajCikisaGoreAyarla;
    // Without these rights the employee would get no month or no days in the new company, so he would lose the year's
    // tax bases or go unpaid.
    DemandRight(ChangeKind::Insert, to);
    DemandRight(ChangeKind::Change, to);

    Log(GetIdText(StartedText));
    try {
        std::optional<ConnTransaction> transaction;
        if (withTransaction) transaction.emplace(FGenelQuery->DataBase());
        LockCompanies({from.company, to.company});
        std::ranges::for_each(months, DemandCurrentMonth);
        const bool worksInMonth = exit >= from.FirstDay();
        ConfirmedTransfer{*this, {from, to, worksInMonth}, exit, hasLeft, reusesCard, cutsOldMonth}.Run();
        Log(u" işlemi tamamlandı."_s);
        if (transaction) transaction->Commit();
    } catch (const Exception&) {
        if (withTransaction) PayrollSession().ZelSessionAyarla(true);
        Log(u" işlemi tamamlanamadı."_s);
        throw;
    }
    return true;
}
