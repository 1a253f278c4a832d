/*
 * Declares the form from which a premium document is printed or declared. ChosenOptions gathers
 * what the clerk chose as PremiumOptions, and Selection makes a selection text from them. A
 * PremiumRun then goes either to Print or to Declare, and Write takes one company's declaration
 * and a path.
 */
#pragma once

#include "module/common/months.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/sgk_online/premium/kanun5510_madde80_aylik_prim_bil_frm.form.h"

// Forward declarations are enough, because the class only takes these types by reference or names
// them as a return type.
struct CompanyDeclaration;
struct PremiumOptions;
class PremiumRun;

// The monthly premium and service document: printed (221), as an e-declaration (222), and the same two for a
// difference payroll (227, 248).
class TKanun5510Madde80AylikPrimBilFrm : public TZuvuOnSorguFormEk, public TKanun5510Madde80AylikPrimBilFrmComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;
    static TForm* Open(ProgramStart start);

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
    void KanunNoRehClick(TObject* Sender);
    void rgEBildirgeFormatClick(TObject* Sender);
    void sirkumClick(TObject* Sender);
    void cbFarkGVDahilClick(TObject* Sender);
    void BrowseBtnClick(TObject* Sender);

private:
    bool IsPrintMode() const;
    bool IsDifference() const;
    bool IsXmlFormat() const;
    PremiumOptions ChosenOptions();
    YearMonth ReadMonth(TZelEdit& year, TZelEdit& month);
    QString Selection(const PremiumOptions& options);
    void Print(PremiumRun& run, QStringList notes);
    void Declare(PremiumRun& run, QStringList notes);
    QString Write(const CompanyDeclaration& file, const QString& path) const;

    quint32 excelFileFormat_ = 0;
};
