#pragma once

#include "framework/forms/basis_zel_form.h"
#include "framework/messaging/eposta_dizayn.form.h"
#include "framework/messaging/operation_types.h"

// How an addressee wants one kind of document mailed.
struct EPostaDizaynModul {
    bool EPOSTADIZAYN = false;  // in a design of the company's
    QString DZNKOD;             // this one,
    bool SORULSUN = false;      // or one that the user is asked for
    bool EKOLARAKGONDERILSIN = false;
};

// From his settings, an XML text. None for settings that can't be read.
std::optional<EPostaDizaynModul> FindEPostaDizaynModul(TDisIslemTipi type, const QString& settings);

// The number of a module's design; -1 for none. The user is asked unless the entry decides it.
int GetEPostaDizaynNo(int module, const std::optional<EPostaDizaynModul>& entry, const QString& proposal = {});

// The name of the module's first design, which is made when it has none.
QString FindOrCreateEPostaDizayn(int module, const QString& name, const QString& description);

class TfrmEPostaForm : public TBasisZelForm, public TfrmEPostaFormComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    int DizaynNo = -1;

    void ProposeDesign(int module, const QString& name);
    void neIsimExit(TObject* Sender);
    void btnTamamClick(TObject* Sender);

private:
    void FindAndShowDizayn();

    int FModulId = 0;
};
