#pragma once

#include <functional>

#include "framework/controls/zel_edit.h"

// Shows what the code in another edit stands for, as it is typed or its record is shown.
class TCodeName : public TZelEdit {
    Q_OBJECT
    Q_PROPERTY(TCustomEdit* CodeEdit MEMBER CodeEdit)
    Q_PROPERTY(QString NameQuery MEMBER NameQuery)

public:
    explicit TCodeName(TComponent* owner = nullptr);

    TCustomEdit* CodeEdit = nullptr;                // of the same form
    QString NameQuery;                              // a select of the name; %1 is the code, %2 the session's company
    std::function<QString(const QString&)> NameOf;  // instead, for codes that stand in no table

    void ShowName();

protected:
    void Loaded() override;
};
