#include "framework/forms/form_status_line.h"
#include "framework/foundation/custom_prm.h"
#include "module/entry/debts.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/entry/puan_bil_form.h"
#include "module/period/ayici_devir_form.h"
#include "module/period/gecmis_aya_donus_form.h"
#include "module/period/month_transfer.h"
#include "module/period/period_pointer.h"
#include "module/period/sirket_tarih_deg_form.h"
#include "module/period/tests/period_desktop.h"
#include "module/period/copied_rows.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/moved_period.h"
#include "module/utilities/difference_merge.h"

namespace {

const QString MonthTables = u"TBLHESAP TBLHESAPDET TBLSICILAY TBLPUANTAJ"_s;

class Periods : public PeriodDesktop {
protected:
    enum Mode { RemainingDays, Cleared };

    void ClosePart(Mode mode = RemainingDays) {
        InDialog<TAyiciDevirForm>(50, [&](TAyiciDevirForm& form) {
            form.DevirSekli->SetItemIndex(mode);
            KeepPicture(form, "within_month_opening");
            User.Box(mrYes).Box(mrOk);
            ClickOn(*form.Tamambn);
        });
    }
    void ReopenPart() {
        User.Box(mrYes).Box(mrOk);
        PayrollDesktop::Run(52);
    }
    // Enters that many worked days for each employee of company 01. Items that are due once a month stay as they are.
    void EnterDays(int days) {
        Change(
            u"UPDATE TBLPUANTAJ SET DEGER = CASE WHEN SIRA_NO > 1 THEN 0 WHEN SICILNO = '1002' THEN %1 * 7.5 ELSE %1 "
            u"END "
            "WHERE ISYERI = '01' AND AYICI = 0 AND TIP = 1"_s.arg(days));
        Do("UPDATE TBLPUANTAJ SET TUTAR = "
           "DBO.TUTARHESAPLA(ISYERI,SICILNO,YIL,AY,AYICI,TIP,SIRA_NO,0,1,DEGER,'H',2,'H') "
           "WHERE ISYERI = '01' AND AYICI = 0 AND TIP = 1");
    }
    double DaysOf(const QString& employee) {
        return Company.Database
            .Value(u"SELECT SUM(DEGER) FROM TBLPUANTAJ WHERE ISYERI = '01' AND AYICI = 0 AND SICILNO = '%1'"_s.arg(
                employee))
            .ToDouble();
    }
    QString CurrentPeriod() {
        return One("SELECT SIMDIKIYIL, SIMDIKIAY, AYICI, KACAYICI FROM TBLSIRKET WHERE ISYERI = '01'");
    }

    void CopyMonthTo(int year, int month) {
        for (const QString& table : (MonthTables + u" TBLGLOB"_s).split(u' ')) {
            Change(u"DELETE FROM %1 WHERE YIL = %2 AND AY = %3"_s.arg(table).arg(year).arg(month));
            Change(CopyRowsSql(table, Raw(u"YIL = 2025 AND AY = 1"_s), {{u"YIL"_s, year}, {u"AY"_s, month}}));
        }
    }
    void ReturnToMonth(int year, int month, bool all = false, int boxes = 1) {
        InDialog<TGecmisAyaDonusForm>(51, [&](TGecmisAyaDonusForm& form) {
            form.Ay->SetText(QString::number(month));
            form.Yil->SetText(QString::number(year));
            if (all) ClickOn(*form.btnHepsi);
            KeepPicture(form, all ? "month_move_head_office" : "month_move");
            for (int i = 0; i < boxes; ++i) User.Box(mrOk);
            ClickOn(*form.TamamBn);
        });
    }
    void ChangeDateOfMonth(const QString& year, const QString& month, std::initializer_list<TModalResult> answers) {
        InDialog<TSirketTarihDegForm>(132, [&](TSirketTarihDegForm& form) {
            form.ay->SetText(month);
            form.yil->SetText(year);
            for (const TModalResult answer : answers) User.Box(answer);
            ClickOn(*form.Tamambn);
            KeepPicture(form, "month_relabel");
        });
    }
};

}  // namespace

TEST_F(Periods, ClosingPartLeavesRemainingDays) {
    EnterDays(12);
    Do("UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0 WHERE ISYERI = '01' AND SICILNO = '1009'");
    Do("UPDATE TBLHESAPDET SET GV_MUAF = 40 WHERE TIP = 4");
    Do("INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU) VALUES ('01', '1005', "
       "'2025-01-06', '2025-01-08', 2, 'E')");
    Do("UPDATE TBLSICIL SET GIRISTAR = '2025-03-03' WHERE ISYERI = '01' AND SICILNO = '1006'");
    Do("DELETE FROM TBLGIRCIK WHERE ISYERI = '01' AND SICILNO = '1006'");
    Do("INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR) VALUES ('01', '1006', '2015-09-01', '2025-01-15')");
    const QStringList other = Everything(u"ISYERI = '02'"_s);
    ClosePart();

    EXPECT_THAT(User.Shown, ElementsAre(u"PUANTAJLAR KALAN GÜN ÜZERİNDEN HESAPLANACAK..."_s, Done));
    EXPECT_EQ(CurrentPeriod(), u"2025|1|1|1");
    EXPECT_EQ(One("SELECT HESAPLANDI, HESAPLANACAK, CP_YEDEK1 FROM PERGENEL WHERE ISYERI = '01'"), u"1|1|E");
    EXPECT_EQ(Count(*MirMainForm->xqPerGenel, u"KACAYICI"), 1);
    EXPECT_EQ(DaysOf(u"1001"_s), 18);
    EXPECT_EQ(DaysOf(u"1002"_s), 135);
    EXPECT_EQ(DaysOf(u"1005"_s), 17) << "missed two of 31";
    EXPECT_EQ(DaysOf(u"1006"_s), 3) << "left on the 15th, and came back in March";
    EXPECT_EQ(DaysOf(u"1007"_s), 3) << "left on the 15th";
    EXPECT_EQ(DaysOf(u"1011"_s), 10) << "came on the 10th: 22 days in all";
    EXPECT_EQ(
        Number("SELECT SUM(DEGER) FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1009' AND AYICI = 0 AND TIP = 1"),
        30);
    EXPECT_THAT(
        Select("SELECT TIP, SIRA_NO, CAST(TUTAR AS INT) FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1001' "
               "AND AYICI = 0 AND TUTAR <> 0 ORDER BY 1, 2"),
        ElementsAre(u"1|1|25200"_s, u"4|1|40"_s));
    EXPECT_EQ(Number("SELECT COUNT(*) FROM TBLPUAN WHERE AYICI = 1"), 13);
    EXPECT_EQ(Everything(u"ISYERI = '02'"_s), other);
}

TEST_F(Periods, EachWindowNamesTheOpenPartOfAMonth) {
    const auto shown = [this] { return TFormStatusLine::Of(Open<TPuanBilForm>(24))->Text(TFormStatusLine::Period); };
    ClosePart();
    EXPECT_EQ(shown(), u"Dönem: 1/2025, ay içi 2. dönem");
    ReopenPart();
    EXPECT_EQ(shown(), u"Dönem: 1/2025");
}

TEST_F(Periods, DayItemOfHourlyEmployeeGetsDays) {
    Do("UPDATE TBLHESAPDET SET CARPAN = 'G' WHERE HESAPKODU = 'ISCI' AND TIP = 1 AND SIRA_NO = 1");
    Do("UPDATE TBLSICIL SET CIKISTAR = '2025-01-31' WHERE ISYERI = '01' AND SICILNO = '1001'");
    EnterDays(12);
    Do("UPDATE TBLPUANTAJ SET DEGER = 12 WHERE ISYERI = '01' AND SICILNO = '1002' AND TIP = 1 AND SIRA_NO = 1");
    ClosePart();
    EXPECT_EQ(DaysOf(u"1002"_s), 18) << "paid by the hour";
    EXPECT_EQ(DaysOf(u"1001"_s), 18);
}

TEST_F(Periods, AllowanceOfEarlierPartIsNotPaidAgain) {
    EnterDays(12);
    Do("UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0 WHERE SICILNO = '1006' AND TIP = 1");
    Do("UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0 WHERE SICILNO = '1005'; UPDATE TBLSICIL SET GIRISTAR = '2025-02-03' "
       "WHERE SICILNO = '1005'; DELETE FROM TBLGIRCIK WHERE SICILNO = '1005'");
    const char* fares =
        "SELECT AYICI, TUTAR FROM TBLPUANTAJ WHERE SICILNO = '1006' AND TIP = 2 AND SIRA_NO = 2 ORDER BY 1";
    EXPECT_EQ(One(fares), u"0|1500");
    ClosePart();
    EXPECT_EQ(One(fares), u"0|0\n1|1500");
    EXPECT_EQ(DaysOf(u"1006"_s), 30);
    EXPECT_EQ(Number("SELECT SUM(DEGER + TUTAR) FROM TBLPUANTAJ WHERE SICILNO = '1005'"), 0) << "he comes next month";
}

TEST_F(Periods, EmployeeIllInFirstPartGetsOnlyRemainingDays) {
    for (const char* employee : {"1001", "1002"})
        Change(
            u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, HAFTATATILI, NEDENKODU) VALUES ('01', "
            "'%1', '2025-01-01', '2025-01-16', 13, 2, 'E')"_s.arg(QLatin1StringView(employee)));
    EnterDays(15);
    Do("UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0 WHERE SICILNO IN ('1001', '1002', '1006') AND TIP = 1");
    ClosePart();
    EXPECT_EQ(DaysOf(u"1001"_s), 16);
    EXPECT_EQ(DaysOf(u"1002"_s), 120) << "paid by the hour";
    EXPECT_EQ(DaysOf(u"1006"_s), 30) << "nobody has recorded why he was away";
    EXPECT_NEAR(Pay(u"1001"_s).ssk_norm_gun, 16, 0.001);
}

TEST_F(Periods, ATaxDifferenceIsPaidBackOnce) {
    // On a tax base of 100,000 the tax is 15 percent, so 1,000 of the 16,000 was withheld too much.
    Do("UPDATE TBLKODPRM SET VESMARGV = 'H'; UPDATE TBLSICILAY SET GV_MAT = 100000, GV_KUM = 16000 WHERE SICILNO = "
       "'1001'");
    EnterDays(15);
    ASSERT_NEAR(Pay(u"1001"_s).gv_fark_tut, 1000, 0.011);
    ClosePart();
    EXPECT_NEAR(Pay(u"1001"_s).gv_fark_tut, 0, 0.011);
}

TEST_F(Periods, PartsTogetherPayWhatWholeMonthPays) {
    // In this order: ordinary, paid by the hour, foreigner, pensioner, disabled, minimum wage, paid by the day, above
    // the premium ceiling.
    const QStringList employees = u"1001 1002 1004 1005 1006 1009 1010 1012"_s.split(u' ');
    // Employee 1004 passes the end of the first tax bracket.
    Do("UPDATE TBLSICILAY SET GV_MAT = 140000, GV_KUM = 21000 WHERE SICILNO = '1004'");
    EnterDays(30);
    std::map<QString, puantaj_record> whole;
    for (const QString& employee : employees) whole[employee] = Pay(employee);

    std::map<QString, std::vector<puantaj_record>> parts;
    for (const int days : {12, 8, 0}) {
        if (days > 0) EnterDays(days);
        for (const QString& employee : employees) parts[employee].push_back(Pay(employee));
        if (days > 0) ClosePart();
    }

    EXPECT_EQ(CurrentPeriod(), u"2025|1|1|2");
    using R = puantaj_record;
    for (const QString& employee : employees)
        for (const auto& [name, field] : {std::pair{"days", &R::ssk_norm_gun},
                                          {"gross", &R::brut},
                                          {"premium", &R::ssk_isci},
                                          {"employer", &R::ssk_isvr},
                                          {"tax", &R::gv_tut},
                                          {"net", &R::net_ucret}}) {
            double sum = 0;
            for (const puantaj_record& part : parts[employee]) sum += part.*field;
            EXPECT_NEAR(sum, whole[employee].*field, 0.05) << employee.toStdString() << ' ' << name;
        }
}

// The first part is paid once by the month's gross wage and once by its share of the agreed net wage.
TEST_F(Periods, PartsTogetherPayAgreedNet) {
    for (const bool bringsShare : {false, true}) {
        EnterDays(15);
        if (bringsShare) {
            const TBordroGlobalQueries parameters(CompanyMonth::Current());
            GrossUpAllKYKLines(*TBordroSicilAy::YeniSicilAyQuery(parameters, u"1003"_s, u"01"_s),
                               parameters.Parameters(), {.WriteWageNets = true, .SpreadOverAllLines = true});
            EXPECT_NEAR(Pay(u"1003"_s).net_ucret, 17500, 0.005);
        }
        const double first = Pay(u"1003"_s).net_ucret;
        ClosePart();
        EXPECT_NEAR(first + Pay(u"1003"_s).net_ucret, 35000, 0.02) << bringsShare;
        ReopenPart();
    }
}

TEST_F(Periods, ClearedPartCarriesDebtAndNegativeNet) {
    Do("UPDATE TBLSICILAY SET BORCU = 1000, BORCFAIZ = 10, BORCTAK = 800 WHERE ISYERI = '01' AND SICILNO = '1001'");
    Do("UPDATE TBLPUANTAJ SET TUTAR = 330 WHERE ISYERI = '01' AND SICILNO = '1001' AND TIP = 3 AND SIRA_NO = 4");
    Change(
        u"UPDATE TBLPUANTAJ SET TUTAR = %1 WHERE ISYERI = '01' AND SICILNO = '1006' AND TIP = 3 AND SIRA_NO = 2"_s.arg(
            Pay(u"1006"_s).net_ucret + 50, 0, 'f', 2));
    ClosePart(Cleared);

    EXPECT_EQ(
        Number("SELECT COUNT(*) FROM TBLPUANTAJ WHERE ISYERI = '01' AND AYICI = 0 AND (DEGER <> 0 OR TUTAR <> 0)"), 0);
    EXPECT_EQ(One("SELECT HESAPLANDI, HESAPLANACAK FROM PERGENEL WHERE ISYERI = '01'"), u"0|0");
    EXPECT_EQ(One("SELECT BORCU, BORCTAK FROM TBLSICILAY WHERE ISYERI = '01' AND SICILNO = '1001' AND AYICI = 0"),
              u"700|700");
    EXPECT_EQ(Number("SELECT TERSBAKIYE FROM TBLSICILAY WHERE SICILNO = '1006' AND AYICI = 0"), 50);
}

TEST_F(Periods, ReopeningPartRestoresAllRows) {
    EnterDays(12);
    const QStringList first = Tables(MonthTables + u" TBLSIRKETAY"_s);
    ClosePart();
    EnterDays(8);
    const QStringList second = Tables(MonthTables + u" TBLSIRKETAY"_s);
    ClosePart(Cleared);
    Do("INSERT INTO TBLSICILAY (ISYERI, SICILNO, YIL, AY, AYICI, HESAPKODU) VALUES ('01', '1014', 2025, 1, 0, "
       "'AYLIK')");

    ReopenPart();
    EXPECT_TRUE(User.Shown.last().contains(u"1014")) << "his month is gone";
    EXPECT_EQ(CurrentPeriod(), u"2025|1|1|1");
    EXPECT_EQ(Tables(MonthTables + u" TBLSIRKETAY"_s), second);
    ReopenPart();
    EXPECT_EQ(User.Shown.last(), Done);
    EXPECT_EQ(CurrentPeriod(), u"2025|1|0|0");
    EXPECT_EQ(Tables(MonthTables + u" TBLSIRKETAY"_s), first);
    EXPECT_EQ(Number("SELECT COUNT(*) FROM TBLPUAN WHERE AYICI <> 0"), 0);
    ReopenPart();
    EXPECT_EQ(User.Shown.last(), u"AY İÇİ DEVİR YAPILMAMIŞ !...");
    EXPECT_EQ(Tables(MonthTables + u" TBLSIRKETAY"_s), first);
}

// The tax base is January's pay of 31,255.50 and the difference of 3,000, less their premiums.
TEST_F(Periods, ReopeningPartKeepsMergedDifference) {
    Do("UPDATE TBLSIRKET SET YUVARLAMABAZI = 10; UPDATE TBLHESAP SET YUVARLAMA = 'E'");
    BatchRun run(MonthTransferJob());
    SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri());
    ReloadCompanyPeriod();
    const char* const owedByRounding =
        "SELECT YUVARLAMAFARKI FROM TBLSICILAY WHERE SICILNO = '1009' AND AY = 2 AND AYICI = 0";
    const double owedBefore = Number(owedByRounding);
    // The part pays back the tax that was withheld too much, and the year's tax is carried on without it.
    const char* const withheld = "SELECT GV_KUM FROM TBLSICILAY WHERE SICILNO = '1009' AND AY = 2 AND AYICI = 0";
    Do("UPDATE TBLKODPRM SET VESMARGV = 'H'; UPDATE TBLSICILAY SET GV_KUM = GV_KUM + 1000 WHERE SICILNO = '1009' AND "
       "AY = 2");
    const double withheldBefore = Number(withheld);
    ClosePart();
    Do("INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, TUTAR) VALUES ('01', '1009', 2025, 1, "
       "0, 1, 1, 3000)");
    MergeDifference(run, CompanyMonth{{2025, 1}, u"01"_s});
    ReopenPart();
    EXPECT_NEAR(Number("SELECT GV_MAT FROM TBLSICILAY WHERE SICILNO = '1009' AND AY = 2"), 34255.5 * 0.85, 0.011);
    EXPECT_NEAR(Number(withheld), withheldBefore + Number("SELECT TGV_TUT FROM TBLFPUAN WHERE SICILNO = '1009'"),
                0.011);
    const double rounded = Number("SELECT TYUV_MIKTARI FROM TBLFPUAN WHERE SICILNO = '1009'");
    ASSERT_NE(rounded, 0);
    EXPECT_NEAR(Number(owedByRounding), owedBefore - rounded, 0.001);
}

TEST_F(Periods, FailedPeriodChangeStoresNothing) {
    ClosePart();
    const QStringList before = Everything();
    Break(u"UPDATE SIRKET SET"_s);
    const std::function<void()> runs[] = {[this] { ClosePart(); }, [this] { ReopenPart(); },
                                          [this] {
                                              ChangeDateOfMonth(u"2025"_s, u"3"_s, {mrYes, mrOk});
                                          },
                                          [this] { ReturnToMonth(2025, 1); }};
    for (const auto& run : runs) {
        run();
        EXPECT_TRUE(User.Shown.last().startsWith(Failed)) << User.Shown.last().toStdString();
        EXPECT_EQ(Everything(), before);
    }
}

TEST_F(Periods, ChangeRightAloneStoresTotals) {
    Allow(50, {.view = u'E', .edit = u'E', .from = EncodeDate(2000, 1, 1), .to = EncodeDate(2099, 1, 1)});
    ClosePart();
    EXPECT_EQ(User.Shown.last(), Done);
    EXPECT_EQ(Number("SELECT COUNT(*) FROM TBLPUAN WHERE AYICI = 1"), 13);
}

TEST_F(Periods, ReturnToPastMonthAndBackChangesNothing) {
    CopyMonthTo(2024, 12);
    ClosePart();
    ReturnToMonth(2025, 1);  // leaving a month stores the company's values for it
    const QStringList before = Everything();

    ReturnToMonth(2024, 12);
    EXPECT_EQ(User.Shown.last(), u"01 için işlem başarıyla tamamlandı.");
    EXPECT_EQ(CurrentPeriod(), u"2024|12|0|0");
    EXPECT_EQ(Company->Ent_Kayit_Tar(), EncodeDate(2024, 12, 31));
    EXPECT_EQ(Count(*MirMainForm->glob, u"AY"), 12);
    Do("UPDATE TBLSIRKET SET TEH_ORANI = 2 WHERE ISYERI = '01'");

    ReturnToMonth(2025, 1);
    EXPECT_EQ(Number("SELECT TEH_ORANI FROM TBLSIRKETAY WHERE YIL = 2024"), 2) << "December keeps its own rate";
    Do("DELETE FROM TBLSIRKETAY WHERE YIL = 2024");
    EXPECT_EQ(Everything(), before);

    ReturnToMonth(2023, 5);
    EXPECT_EQ(User.Shown.last(), u"'01' İŞYERİ İÇİN GEÇMİŞ AY BİLGİLERİ BULUNAMADI !...");
    EXPECT_EQ(Everything(), before);
    EXPECT_EQ(Company->Ent_Kayit_Tar(), EncodeDate(2025, 1, 31));
}

TEST_F(Periods, MonthInPartsIsClosedLikeWholeMonth) {
    const auto close = [] {
        BatchRun run(MonthTransferJob());
        SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri());
        ReloadCompanyPeriod();
    };
    const auto carried = [this] {
        return Select(
            "SELECT M.SICILNO, ROUND(M.GV_MAT, 0), ROUND(M.GV_KUM, 0), ROUND(M.ASGKUMGV_MAT, 0), K.NORMAL_GUN, "
            "ROUND(K.NORMAL_MAT, 0), ROUND(K.NET, 0), ISNULL(M.DEV_NORMAL_GUN, 0) FROM TBLSICILAY M, TBLKARTX K WHERE "
            "M.AY = 2 AND "
            "K.SICILNO = M.SICILNO AND K.AY = 1 AND M.SICILNO IN ('1001', '1002', '1006', '1012') ORDER BY 1");
    };
    EnterDays(30);
    close();
    const QStringList ofWholeMonth = carried();
    ASSERT_EQ(ofWholeMonth.size(), 4);
    const QStringList rows = Tables(MonthTables + u" TBLPUAN TBLKARTX"_s);
    ReturnToMonth(2025, 1);
    ReturnToMonth(2025, 2);
    EXPECT_EQ(Tables(MonthTables + u" TBLPUAN TBLKARTX"_s), rows);

    ReturnToMonth(2025, 1);
    EnterDays(12);
    ClosePart();
    User.Box(mrYes);  // asked because the leave earned in February was already added
    close();
    EXPECT_EQ(CurrentPeriod(), u"2025|2|0|0");
    EXPECT_EQ(carried(), ofWholeMonth);
}

TEST_F(Periods, EachMonthKeepsItsOwnRates) {
    const auto close = [] {
        BatchRun run(MonthTransferJob());
        SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri());
        ReloadCompanyPeriod();
    };
    const auto card = [this] {
        return One(
            "SELECT S.TEH_ORANI, K.YEDEK16 FROM TBLSIRKET S, TBLKODPRM K WHERE S.ISYERI = '01' AND K.ISYERI = '01'");
    };
    Do("UPDATE TBLSIRKET SET TEH_ORANI = 2; UPDATE TBLKODPRM SET YEDEK16 = 100");
    close();
    EXPECT_EQ(card(), u"2|100");
    Do("UPDATE TBLSIRKET SET TEH_ORANI = 3; UPDATE TBLKODPRM SET YEDEK16 = 444.4");
    ReturnToMonth(2025, 1);
    EXPECT_EQ(card(), u"2|100");
    Do("UPDATE TBLKODPRM SET YEDEK16 = 333.3");
    User.Box(mrYes);  // asked because the leave earned in February was already added
    close();
    EXPECT_EQ(card(), u"3|444.4");
    ReturnToMonth(2025, 1);
    EXPECT_EQ(card(), u"2|333.3");
}

// Employee 1011 is hired in February, so April keeps his wage code when January is closed again.
TEST_F(Periods, ClosingAgainBarsTheWayToEmptiedMonths) {
    const auto close = [] {
        BatchRun run(MonthTransferJob());
        SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri());
        ReloadCompanyPeriod();
    };
    Do("UPDATE TBLSICIL SET GIRISTAR = '2025-02-05' WHERE SICILNO = '1011'");
    for (int month = 1; month <= 3; ++month) close();
    ReturnToMonth(2025, 1);
    ReturnToMonth(2025, 4);
    EXPECT_EQ(CurrentPeriod(), u"2025|4|0|0");
    ReturnToMonth(2025, 1);
    User.Box(mrYes);  // asked because the leave earned in February was already added
    close();
    for (const int emptied : {3, 4}) {
        ReturnToMonth(2025, emptied);
        EXPECT_EQ(User.Shown.last(), u"'01' İŞYERİ İÇİN GEÇMİŞ AY BİLGİLERİ BULUNAMADI !...");
        EXPECT_EQ(CurrentPeriod(), u"2025|2|0|0");
    }
}

// The closed month of a company without employees has no ledger cards. Neither has a month that a repeated closing has
// emptied, but that one can't be opened.
TEST_F(Periods, CompanyWithoutEmployeesReturnsToItsLatestMonth) {
    Do("DELETE FROM TBLSICIL WHERE ISYERI = '01'; DELETE FROM TBLSICILAY WHERE ISYERI = '01'");
    BatchRun run(MonthTransferJob());
    SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri());
    ReloadCompanyPeriod();
    ReturnToMonth(2025, 1);
    ReturnToMonth(2025, 2);
    EXPECT_EQ(CurrentPeriod(), u"2025|2|0|0");
}

// January deducted 500, of which a clerk has entered only 100 as collected.
TEST_F(Periods, LookingAtPastMonthKeepsWhatDebtHasCollected) {
    Do("INSERT INTO TBLBORCTAKIP (ISYERI, SICILNO, SIRA_NO, YIL, AY, TOPBORCTUTAR, BORCFAIZ) VALUES ('01', '1001', 2, "
       "2025, 1, 5000, 0); INSERT INTO TBLBORCTAKIPPH (ISYERI, SICILNO, SIRA_NO, BORCTUT, ALACAKTUT) VALUES ('01', "
       "'1001', 2, 5000, 0); UPDATE TBLPUANTAJ SET TUTAR = 500 WHERE SICILNO = '1001' AND TIP = 3 AND SIRA_NO = 2");
    BatchRun run(MonthTransferJob());
    SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri());
    ReloadCompanyPeriod();
    const char* collected = "SELECT ALACAKTUT FROM TBLBORCTAKIPPH";
    EXPECT_EQ(Number(collected), 500);
    Do("UPDATE TBLBORCTAKIPPH SET ALACAKTUT = 100");
    ReturnToMonth(2025, 1);
    EXPECT_EQ((DebtAccount{u"01"_s, u"1001"_s, 2}.Balance()), 5000);
    ReturnToMonth(2025, 2);
    EXPECT_EQ(Number(collected), 100);
}

TEST_F(Periods, EntryWindowsCloseWhenPeriodMoves) {
    CopyMonthTo(2024, 12);
    const std::pair<std::function<void()>, QString> moves[] = {{[&] { ClosePart(); }, u"2025|1|1|1"_s},
                                                               {[&] { ReopenPart(); }, u"2025|1|0|0"_s},
                                                               {[&] {
                                                                    ChangeDateOfMonth(u"2025"_s, u"2"_s, {mrYes, mrOk});
                                                                },
                                                                u"2025|2|0|0"_s},
                                                               {[&] { ReturnToMonth(2024, 12); }, u"2024|12|0|0"_s}};
    for (const auto& [move, period] : moves) {
        const QPointer<TPuanBilForm> payroll = &Open<TPuanBilForm>(24);
        move();
        ASSERT_EQ(CurrentPeriod(), period);
        EXPECT_FALSE(payroll) << period.toStdString();
        EXPECT_FALSE(HasPeriodMoved()) << period.toStdString();
    }
}

TEST_F(Periods, OtherUserBlocksReturnToPastMonth) {
    CopyMonthTo(2024, 12);
    Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"MULTIUSAGEWORK"_s, {});
    Do("INSERT INTO ##PERLOGIN VALUES ('ANOTHER', '01', 2)");
    ReturnToMonth(2024, 12);
    EXPECT_EQ(User.Shown.last(), u"Bordroda başka bir kullanıcı çalışıyor. O çıkınca yeniden deneyiniz.");
    EXPECT_EQ(CurrentPeriod(), u"2025|1|0|0");
}

TEST_F(Periods, HeadOfficeMovesOnlyCompaniesOfItsMonth) {
    CopyMonthTo(2024, 12);
    BecomeHeadOffice();
    ReturnToMonth(2024, 12, true);
    EXPECT_EQ(User.Shown.last(), u" \"01\", \"02\" için işlem başarıyla tamamlandı.");
    ReturnToMonth(2025, 1);
    ReturnToMonth(2024, 12, true);
    EXPECT_EQ(User.Shown.last(), u" \"01\" için işlem başarıyla tamamlandı.") << "02 was in another month";

    ReturnToMonth(2025, 1);
    Do("UPDATE TBLSIRKET SET SIMDIKIYIL = 2025, SIMDIKIAY = 1 WHERE ISYERI = '02'");
    Allow(51, {.view = u'E', .insert = u'E', .edit = u'E'});
    AllowIn(u"02"_s, 51, {.view = u'E'});
    User.Box(mrOk);
    ReturnToMonth(2024, 12, true);
    EXPECT_EQ(User.Shown.last(), u" \"01\" için işlem başarıyla tamamlandı.") << "he may only look into 02";
}

TEST_F(Periods, ChangingDateMovesWholeMonth) {
    CopyMonthTo(2025, 2);
    Do("UPDATE TBLSICILAY SET UCRETI = 1 WHERE AY = 2");
    Do("INSERT INTO TBLPUAN (ISYERI, SICILNO, YIL, AY, AYICI) VALUES ('01', '1001', 2025, 2, 0)");
    ClosePart();
    const QStringList before = Everything();
    const QStringList other = Everything(u"ISYERI = '02'"_s);
    const QString january = u"ISYERI = '01' AND YIL = 2025 AND AY = 1"_s, tables = MonthTables + u" TBLPUAN TBLGLOB"_s;
    const QStringList work = Tables(tables, january);

    ChangeDateOfMonth(u"2000 OR 1=1"_s, u"2"_s, {});
    ChangeDateOfMonth(u"2025"_s, u"13"_s, {});
    ChangeDateOfMonth(u"2025"_s, u"1"_s, {});
    ChangeDateOfMonth(u"2025"_s, u"2"_s, {mrYes, mrNo});
    EXPECT_EQ(Everything(), before);

    Do("INSERT INTO UCRETSKALA (ISYERI, KOD, YIL, AY, YILSAY, UCRET) VALUES ('01', 'S', 2025, 1, 5, 40000)");
    Do("INSERT INTO HESAPCALSURE VALUES ('01', 'AYLIK', 2025, 1, 0, 2, 9, 5, 10, 20)");
    Do("INSERT INTO AYCALGUN VALUES ('01', 2025, 1, 26)");
    ChangeDateOfMonth(u"2025"_s, u"2"_s, {mrYes, mrYes, mrOk});
    EXPECT_EQ(Number("SELECT UCRET FROM UCRETSKALA WHERE KOD = 'S' AND AY = 2"), 40000);
    EXPECT_EQ(Number("SELECT ISCICARPAN FROM HESAPCALSURE WHERE SIRA_NO = 9 AND AY = 2"), 10);
    EXPECT_EQ(Number("SELECT CALISMAGUNU FROM AYCALGUN WHERE AY = 2"), 26);
    EXPECT_EQ(User.Shown.last(), Done);
    EXPECT_EQ(CurrentPeriod(), u"2025|2|1|1");
    EXPECT_THAT(Tables(tables, january), IsEmpty());
    EXPECT_EQ(Everything(u"ISYERI = '02'"_s), other);
    ChangeDateOfMonth(u"2025"_s, u"1"_s, {mrYes, mrOk});
    EXPECT_EQ(Tables(tables, january), work);

    const double tax = Pay(u"1001"_s).gv_tut;
    ChangeDateOfMonth(u"2026"_s, u"1"_s, {mrYes, mrOk});
    EXPECT_EQ(Pay(u"1001"_s).gv_tut, tax) << "a year that has no tax table yet takes this one's";
}

TEST_F(Periods, MonthMovedToJanuaryRestartsYearSums) {
    Do("UPDATE TBLSICILAY SET GV_MAT = 300000, ASGKUMGV_MAT = 200000");
    ClosePart();
    const double firstPart = Number("SELECT TGV_MAT_HES FROM TBLPUAN WHERE SICILNO = '1001'");
    ChangeDateOfMonth(u"2026"_s, u"1"_s, {mrYes, mrOk});
    EXPECT_EQ(One("SELECT GV_MAT, ASGKUMGV_MAT FROM TBLSICILAY WHERE SICILNO = '1001' AND AYICI = 1"), u"0|0");
    EXPECT_NEAR(Number("SELECT GV_MAT FROM TBLSICILAY WHERE YIL = 2026 AND SICILNO = '1001' AND AYICI = 0"), firstPart,
                0.005);
}

// February's tax sums include the closed January, so January may not be replaced.
TEST_F(Periods, DateChangeRefusesClosedMonth) {
    BatchRun run(MonthTransferJob());
    SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri());
    ReloadCompanyPeriod();
    const QStringList before = Everything();
    ChangeDateOfMonth(u"2025"_s, u"1"_s, {mrOk});
    EXPECT_TRUE(User.Shown.last().contains(u"51 numaralı programda"_s)) << User.Shown.last().toStdString();
    EXPECT_EQ(Everything(), before);
}

TEST_F(Periods, DateChangeKeepsLawOfTargetMonth) {
    Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"DEVIRTEKRARINDAPRMSAKLA"_s, {});
    Do("UPDATE TBLGLOB SET KIDEM_TAV = 50000 WHERE YIL = 2025 AND AY = 2");
    ChangeDateOfMonth(u"2025"_s, u"2"_s, {mrYes, mrOk});
    EXPECT_EQ(User.Shown.last(), Done);
    EXPECT_EQ(Number("SELECT KIDEM_TAV FROM TBLGLOB WHERE ISYERI = '01' AND YIL = 2025 AND AY = 2"), 50000);
}
