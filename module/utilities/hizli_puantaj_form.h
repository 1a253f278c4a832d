#pragma once

#include "module/utilities/companies_tool_form.h"
#include "module/utilities/hizli_puantaj_form.form.h"

struct LineAssignment;

// Program 124: fills one payroll line of many employees, or the lines of all their fixed items.
class THizliPuantajForm : public TCompaniesToolForm, public THizliPuantajFormComponents {
    Q_OBJECT

public:
    using TCompaniesToolForm::TCompaniesToolForm;

    void FormCreate(TObject* Sender);
    void kyksDropDown(TObject* Sender);
    void kyksChange(TObject* Sender);
    void kykno_rehberClick(TObject* Sender);
    void kyknoExit(TObject* Sender);
    void dtsClick(TObject* Sender);
    void sabitKeyPress(TObject* Sender, QChar& Key);
    void SskGunClick(TObject* Sender);
    void CBNetSarkanTutarBrutClick(TObject* Sender);
    void cbBorcTakipClick(TObject* Sender);
    void cbBEMAtamaClick(TObject* Sender);
    void cbBEMAtamaExit(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    int Kind() const;
    void EnableFields();
    LineAssignment ReadEnteredAssignment() const;

    bool picksKind_ = false;        // the clerk is choosing from the opened list
    QStringList FOncekiKesintiler;  // deductions that collected part of the pension, such as "6-BES KESİNTİSİ"
};
