#pragma once

#include "module/inputs/travel/harcirah_giris_form.form.h"
#include "module/shell/table_editor_form.h"

// Program 201: one employee's business trips.
class THarcTraFrm : public TTableEditorForm, public THarcTraFrmComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void SicilNoExit(TObject* Sender);
    void SicilRehClick(TObject* Sender);
    void BitTarExit(TObject* Sender);
    void DovizliClick(TObject* Sender);
    void HarcTraQAfterInsert(TObject* Sender);
    void HarcTraQBeforePost(TObject* Sender);
    void HarcTraSourceDataChange(TObject* Sender, TField* Field);

private:
    QString TripsSql() const;

    QString employee_;        // number of the employee whose trips are listed
    bool hasNewEnd_ = false;  // the end date was changed, but the days not counted yet
};
