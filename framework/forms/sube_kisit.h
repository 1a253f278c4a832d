#pragma once

#include "framework/forms/sube_kisit.form.h"
#include "framework/forms/zel_form.h"

// A window in which the user excludes branches from a record that all branches share. Without a record's code he only
// picks branches. SubeList has the branch code of each line in cbSubeList.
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
