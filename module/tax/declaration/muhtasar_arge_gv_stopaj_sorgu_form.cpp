#include "module/tax/declaration/muhtasar_arge_gv_stopaj_sorgu_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/reports/rapor_form.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/engine/lines/paid_lines.h"
#include "module/engine/results/month_results.h"
#include "module/tax/declaration/annex_thread.h"
#include "module/common/employments.h"
#include "module/common/payroll_settings.h"
#include "module/common/parameter_row.h"
#include "platform/controls/standard.h"

#include "module/tax/declaration/muhtasar_arge_gv_stopaj_sorgu_form.form.inc"

namespace {

const ProgramForm<TMuhtasarArgeGVStopajSorguForm> registration;

struct ResearchPay {
    double BrutUcret = 0;
    double UcretTutari = 0;  // pay for research, less the premium that was actually deducted from it
    double Agi = 0, TerkinOrani = 0, TerkinTutar = 0;

    void Add(const ResearchPay& later) {
        BrutUcret += later.BrutUcret;
        UcretTutari += later.UcretTutari;
        Agi += later.Agi;
        TerkinOrani = later.TerkinOrani;
        TerkinTutar += later.TerkinTutar;
    }
    double AgisizVergiTutari() const { return TerkinOrani > 0 ? TerkinTutar * 100 / TerkinOrani : 0; }
    double VergiTutari() const { return AgisizVergiTutari() + Agi; }
};

struct TMuhBilgi {
    QString Sicilno, TCNo, AdiSoyadi;
    int Tahsili = 0;
    TDateTime GirisTar = 0;
    ResearchPay pay;
};

// Returns the pay for research after its premium. Pay above the premium ceiling is only in `taxBase`. From that the
// engine has subtracted untaxed deductions, such as union dues, if the pay was high enough for them; they are added
// again here.
double ResearchPayAfterPremium(const EmployeeMonth& month, double premiumBase, double premium, double taxBase) {
    const double left = premiumBase - premium;
    if (RoundAmount(taxBase - left) == 0) return left;
    const auto sum = [&month](const QString& lines) {
        return ReadNumber(
            Sql(u"SELECT SUM(P.TUTAR) FROM %1 WHERE %2 AND %3", PaidLinesSql, month.Condition(u"P"), Raw(lines)));
    };
    const double untaxed = sum(u"P.TIP = 3 AND D.GV = 'H'"_s);
    const double research = std::max(taxBase, sum(u"P.TIP < 3 AND D.MADEN = 'A'"_s) - premium);
    return std::max(left, taxBase + (research >= untaxed ? untaxed : 0));
}

// Returns the stored research pay by employee number: the sum of all parts of the month in which the employee has a
// line for research. The main part comes last. It isn't stored yet if the month is the current one.
std::map<QString, ResearchPay> ReadStoredResearchPay(const CompanyMonth& month, bool withMainPeriod) {
    std::map<QString, ResearchPay> workers;
    for (const TXQuery& row : Rows(Sql(
             u"SELECT A.ISYERI, A.SICILNO, A.YIL, A.AY, A.AYICI, A.ARGE_MUAF_ORAN, T.TTOP_KAZANC, T.TMADEN_HES, "
             "T.TARGE_SSK_ISCI, T.TARGE_GV_MAT_HES, T.TVI_MAT, T.TARGE_GV_TERKIN_TUTAR FROM SICILAY A INNER JOIN PUAN "
             "T ON T.ISYERI = A.ISYERI AND T.SICILNO = A.SICILNO AND T.YIL = A.YIL AND T.AY = A.AY AND T.AYICI = "
             "A.AYICI WHERE %1 AND A.AYICI >= %3 AND EXISTS (SELECT 1 FROM %4 WHERE P.ISYERI = A.ISYERI AND P.SICILNO "
             "= A.SICILNO AND P.YIL = A.YIL AND P.AY = A.AY AND P.AYICI = A.AYICI AND D.MADEN = 'A' AND P.TUTAR <> 0 "
             "AND (D.TIP <> 4 OR %2(D.FYEDEK2, 0) = 0)) ORDER BY CASE WHEN A.AYICI = 0 THEN 1 ELSE 0 END, A.AYICI",
             month.ConditionOfAllParts(u"A"), Raw(GetIsNullFunc()), withMainPeriod ? 0 : 1, PaidLinesSql)))
        workers[Text(row, u"SICILNO")].Add(
            {Amount(row, u"TTOP_KAZANC"),
             ResearchPayAfterPremium(EmployeeMonth::OfRow(row), Amount(row, u"TMADEN_HES"),
                                     Amount(row, u"TARGE_SSK_ISCI"), Amount(row, u"TARGE_GV_MAT_HES")),
             Amount(row, u"TVI_MAT"), Amount(row, u"ARGE_MUAF_ORAN"), Amount(row, u"TARGE_GV_TERKIN_TUTAR")});
    return workers;
}

int EducationLevel(const QString& tahsili) { return tahsili == u"D" ? 1 : tahsili == u"U" ? 3 : 2; }

class TMuhtasarArgeGVStopajSorguFormThread : public TAnnexThread {
    using TAnnexThread::TAnnexThread;

    void BuildReport() override {
        const std::vector<WorkplaceMonth> months = ReadWorkplaceMonths();
        const std::vector<Workplace> workplaces = WorkplacesOf(months);
        WriteHeading(workplaces);
        Skip(1);
        WriteTitles({14548, 14549, 14550, 14551, 14552});
        std::vector<TMuhBilgi> MuhtasarBilgiList;
        std::vector<StoredRow> rows;
        for (const WorkplaceMonth& at : months) {
            const std::vector<TMuhBilgi> workers = ResearchersOf(at.month);
            if (Terminated()) return;
            const int argeliCalisan = int(workers.size());
            AddRow({at.district, at.taxOffice, QString::number(argeliCalisan), at.registerNumber, at.address});
            for (const TMuhBilgi& worker : workers) {
                MuhtasarBilgiList.push_back(worker);
                rows.push_back({at.month, StoredValues(at, argeliCalisan, worker)});
            }
        }

        BeginNextSheet();
        WriteTitles({297, 797, 14553, 14554}, {14555, 14556, 14557, 14560, 14561});
        RepeatOnEachPage(1, 1);
        for (const TMuhBilgi& worker : MuhtasarBilgiList) WriteWorker(worker);
        Store(u"TBLMUHTASARARGEGVSTOPAJ"_s,
              u"ISYERI_ILILCE, VERGIDAIRESI, ISCISAYISI, ISYERISICNO, ISYERIADRESI, SICILNO, TAHSILI, TCNO, "
              "GIRISTARIHI, BRUTUCRET, UCRETTUTARI, VERGITUTARI, AGI, AGISIZVERGITUTARI, TERKINORANI, TERKINTUTARI, "
              "ADISOYADI"_s,
              workplaces, rows);
    }

    std::vector<TMuhBilgi> ResearchersOf(const CompanyMonth& month) {
        const MonthResults payroll(month.company);
        const bool isCurrent = payroll.month == month;
        std::map<QString, ResearchPay> pay = ReadStoredResearchPay(month, !isCurrent);
        std::vector<TMuhBilgi> workers;
        TXQuery employees(nullptr);
        employees.RecSQL(
            Sql(u"SELECT SICIL.SICILNO, SICIL.ADI, SICIL.SOYADI, SICILAYOTR.TCKIMLIK, SICIL.TAHSILI FROM SICILAYOTR "
                "INNER JOIN SICIL ON SICIL.ISYERI = SICILAYOTR.ISYERI AND SICIL.SICILNO = SICILAYOTR.SICILNO WHERE "
                "SICILAYOTR.ISYERI = %1 AND (SICILAYOTR.DURUM = 'A' OR SICILAYOTR.DURUM IS NULL) AND %2 ORDER BY "
                "SICIL.SICILNO",
                month.company, WorksIn(u"SICILAYOTR"_s, month)));
        const UnchangedPayroll unchanged(employees);
        for (const TXQuery& row : Rows(employees)) {
            if (Terminated()) break;
            const QString number = Text(row, u"SICILNO");
            if (isCurrent) {
                ShowStatus(WorkingOnText(number));
                if (const puantaj_record pj = payroll.OpenPart(number); pj.Arge)
                    pay[number].Add({pj.top_kazanc,
                                     ResearchPayAfterPremium(month.Employee(number), pj.maden_isvr_hes,
                                                             pj.arge_ssk_isci, pj.arge_gv_mat_hes),
                                     pj.vi_mat, pj.arge_muaf_oran, pj.arge_gv_terkin_tutar});
            }
            if (!pay.contains(number)) continue;
            const auto work = Employments::Of(month.Employee(number)).LatestBegunBy(month.LastDay());
            workers.push_back({number, Text(row, u"TCKIMLIK"), NameOf(row), EducationLevel(Text(row, u"TAHSILI")),
                               work ? work->entry : 0, pay.at(number)});
        }
        return workers;
    }

    void WriteWorker(const TMuhBilgi& worker) {
        FormatSettings slashes = ProcessFormat();
        slashes.dateSeparator = u'/';
        const ResearchPay& pay = worker.pay;
        RunLater([this] { AlignRight(*RapFrm, SatirNo, 5, 9); });
        AddRow({QString::number(worker.Tahsili), worker.AdiSoyadi, worker.TCNo,
                worker.GirisTar > 0 ? FormatDateTime(u"dd/mm/yyyy"_s, worker.GirisTar, slashes) : QString(),
                WithTwoDecimals(pay.BrutUcret), WithTwoDecimals(pay.UcretTutari), WithTwoDecimals(pay.VergiTutari()),
                FloatToText(pay.TerkinOrani), WithTwoDecimals(pay.TerkinTutar)});
    }

    static QString StoredValues(const WorkplaceMonth& at, int workers, const TMuhBilgi& worker) {
        const ResearchPay& pay = worker.pay;
        const Raw entry{worker.GirisTar > 0 ? Sql(u"%1", SqlDate(worker.GirisTar)) : u"NULL"_s};
        return Sql(u"%1, %2, %3, %4, %5, %6, %7, %8, %9, %10, %11, %12, %13, %14, %15, %16, %17", at.district,
                   at.taxOffice, workers, at.registerNumber, at.address, worker.Sicilno,
                   QString::number(worker.Tahsili), worker.TCNo, entry, pay.BrutUcret, pay.UcretTutari,
                   pay.VergiTutari(), pay.Agi, pay.AgisizVergiTutari(), pay.TerkinOrani, pay.TerkinTutar,
                   worker.AdiSoyadi);
    }
};

}  // namespace

void TMuhtasarArgeGVStopajSorguForm::FormCreate(TObject* Sender) {
    TAnnexForm::FormCreate(Sender);
    sirkum->Hide();
}

void TMuhtasarArgeGVStopajSorguForm::RaporBtn1Click(TObject* Sender) {
    AnnexOrder order = ReadOrder();
    TAnnexForm::RaporBtn1Click(Sender);
    RunReport<TMuhtasarArgeGVStopajSorguFormThread>(std::move(order));
}

#include "moc_muhtasar_arge_gv_stopaj_sorgu_form.cpp"
