#pragma once

#include "framework/forms/basis_zel_form.h"
#include "framework/messaging/eposta_dizayn.form.h"
#include "framework/messaging/operation_types.h"

// How a recipient wants one kind of document mailed.
struct EPostaDizaynModul {
    bool EPOSTADIZAYN = false;  // use a design of the company
    QString DZNKOD;             // the name of that design
    bool SORULSUN = false;      // ask the user for the design instead
    bool EKOLARAKGONDERILSIN = false;
};

// Reads the recipient's settings, an XML text. Nothing when they can't be read or have no entry for this type.
std::optional<EPostaDizaynModul> FindEPostaDizaynModul(TDisIslemTipi type, const QString& settings);

// The number of a module's design; -1 for none. Asks the user unless `entry` decides it.
int GetEPostaDizaynNo(int module, const std::optional<EPostaDizaynModul>& entry, const QString& proposal = {});

// The name of the module's first design, which is created when the module has none.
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
