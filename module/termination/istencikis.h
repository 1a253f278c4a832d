#pragma once

#include "module/shell/pchild_form.h"
#include "module/termination/employment_history.h"
#include "module/termination/istencikis.form.h"

// Program 192: an employee's entries and exits. The entry date identifies an employment: typing another date shows the
// employment that began then, or begins a new one.
class Tistencikis : public TPFormChild, public TistencikisComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormActivate(TObject* Sender);
    void gircik_dsStateChange(TObject* Sender);
    void Ayrilis_koduChange(TObject* Sender);
    void dbnedtCalayrilKodChange(TObject* Sender);
    void gircik_gridDblClick(TObject* Sender);
    void gircikAfterCancel(TObject* Sender);
    void Sicil_No_RehberBtnClick(TObject* Sender);
    void sicilnoExit(TObject* Sender);
    void OncekiClick(TObject* Sender);
    void SonrakiClick(TObject* Sender);
    void gircikAfterInsert(TObject* Sender);
    void giris_tarExit(TObject* Sender);
    void golgeEnter(TObject* Sender);
    void gircikBeforePost(TObject* Sender);
    void gircikAfterPost(TObject* Sender);
    void gircikBeforeDelete(TObject* Sender);
    void gircikAfterDelete(TObject* Sender);
    void GirCikIslemPopup(TObject* Sender);
    void OnlineSgkBildirgeClick(TObject* Sender);

private:
    bool IsNewRow() const;
    QString OfEmployee() const;
    void FocusField(TWinControl& field);

    void ChooseEmployee(const QString& number);
    void MoveToNeighbourEmployee(bool forward);
    void OpenHistory();
    void ShowEmployment(TDateTime entry);
    void CheckEmployment(const Employment& employment);
    bool AgreesToRecountDays(TDateTime exit) const;

    QString employee_;
    std::optional<EmploymentChange> change_;  // the change that is being stored
    bool recountsDays_ = false;
    bool isMoving_ = false;  // the form itself moves the focus, so leaving a field means nothing
};
