#pragma once

#include "module/payslips/bordro_zarfi.form.h"
#include "module/payslips/payslip_options.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"

// Programs 141 (payslips) and 142 (their summaries), and 113 and 114, the same for a difference payroll.
class TBordroZarfi : public TZuvuOnSorguFormEk, public TBordroZarfiComponents {
    Q_OBJECT
    Q_PROPERTY(bool ZOXExists MEMBER ZOXExists)
    Q_PROPERTY(QString ZikOpenXOutput MEMBER ZikOpenXOutput)
    Q_PROPERTY(TNotifyEvent OnReportEnd MEMBER OnReportEnd)
    Q_PROPERTY(int ZikOpenXDzynID MEMBER ZikOpenXDzynID)
    Q_PROPERTY(int SimdikiYil READ FirstYear WRITE SetFirstYear)
    Q_PROPERTY(int SimdikiAy READ FirstMonth WRITE SetFirstMonth)
    Q_PROPERTY(int SimdikiAyIci MEMBER SimdikiAyIci)
    Q_PROPERTY(int IlkSimdikiYil MEMBER IlkSimdikiYil)
    Q_PROPERTY(int IlkSimdikiAy MEMBER IlkSimdikiAy)
    Q_PROPERTY(int BitisYil READ LastYear WRITE SetLastYear)
    Q_PROPERTY(int BitisAy READ LastMonth WRITE SetLastMonth)

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    // For a caller without a screen, who sets ZOXExists: the run opens no report, but stores its pages in
    // ZikOpenXOutput as HTML and then calls OnReportEnd.
    bool ZOXExists = false;
    QString ZikOpenXOutput;
    TNotifyEvent OnReportEnd;
    int ZikOpenXDzynID = -1;  // callers may set a design's number, but it has no effect
    int SimdikiAyIci = 0;     // 1 if the company's open month has closed parts, otherwise 0
    // The month that the window proposes when another format is chosen.
    int IlkSimdikiYil = 0, IlkSimdikiAy = 0;

    // The months that are printed. Setting the first one also sets the last.
    int FirstYear() const;
    int FirstMonth() const;
    int LastYear() const;
    int LastMonth() const;
    void SetFirstYear(int year);
    void SetFirstMonth(int month);
    void SetLastYear(int year);
    void SetLastMonth(int month);

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void basimtipClick(TObject* Sender);
    void DovBasClick(TObject* Sender);
    void cbAvansBordroClick(TObject* Sender);
    void cbGircikTarBasClick(TObject* Sender);
    void BTN_SearchPathClick(TObject* Sender);
    void EDT_FooterPathExit(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    PayslipFormat Format() const;
    PayslipOptions Kind() const { return {.prgno = PNo}; }
    // Whether the clerk can choose to include the parts of the month that were closed earlier.
    bool MayAddParts() const;
    PayslipOptions Options();
    YearMonth MonthIn(TZelEdit& year, TZelEdit& month);
    [[noreturn]] void RefuseOption(TZelEdit& edit, const QString& reason);
    void RunForCaller(const PayslipOptions& options);

    int PNo = 0;
};
