#pragma once

#include "module/common/months.h"
#include "module/inputs/month/gecmis_puantaj_form.form.h"
#include "module/shell/pchild_form.h"

struct puantaj_record;
class TField;

// Program 238: an employee's past month as it was stored. Nothing is calculated, and nothing can be changed.
class TFrmGecPuantaj : public TPFormChild, public TFrmGecPuantajComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void ayExit(TObject* Sender);
    void YilExit(TObject* Sender);
    void GolgeEnter(TObject* Sender);
    void puantaj_sayfaChange(TObject* Sender);
    void NESicNoExit(TObject* Sender);
    void SicNo_RehClick(TObject* Sender);
    void RefuseChange(TObject* Sender);
    void puantaj_sayfaChanging(TObject* Sender, bool& AllowChange);
    void SicilAy_dsDataChange(TObject* Sender, TField* Field);
    bool HasUnsavedInput() override { return false; }
    bool ShowEmployeeNumbered(const QString& number) override;

private:
    // Whether the number is within the range. If not, its field gets the focus.
    bool CheckRange(TZelEdit& edit, const QString& name, int minimum, int maximum);
    bool CheckMonth();
    bool CheckYear();
    CompanyMonth TypedPeriod() const;
    void ShowLinesPage();
    bool ShowEmployee(const QString& number);
    void Grid_query_ata(int Tip, TZelvarGrid& Grid, const QString& number);
    void ShowTotals(const puantaj_record& pj);
    void ShowPremiums(const puantaj_record& pj);

    CompanyMonth period_;  // the period that is shown
};
