#pragma once

#include "framework/forms/sube_kisit.form.h"
#include "framework/forms/zel_form.h"

// Names the branches that do not get a record which is common to all. Without a code it only picks branches: the code
// of each line of cbSubeList is in SubeList.
class TfrmSubeKisit : public TZelForm, public TfrmSubeKisitComponents {
    Q_OBJECT

public:
    using TZelForm::TZelForm;

    static constexpr int AllUnits = -1;

    // Shows the branches of one business unit, or of all.
    static TfrmSubeKisit* AlterCreate(TComponent* AOwner, const QString& PKod, const QString& PTableName,
                                      int businessUnit = AllUnits);
    void Save();

    QStringList SubeList;

private:
    void ShowBranches(int businessUnit);

    QString Kod;
    QString Table_Name;
};
