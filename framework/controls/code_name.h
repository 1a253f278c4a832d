#pragma once

#include <functional>

#include "framework/controls/zel_edit.h"

// Shows the name that belongs to the code in another edit. It is updated whenever that edit changes.
class TCodeName : public TZelEdit {
    Q_OBJECT
    Q_PROPERTY(TCustomEdit* CodeEdit MEMBER CodeEdit)
    Q_PROPERTY(QString NameQuery MEMBER NameQuery)

public:
    explicit TCodeName(TComponent* owner = nullptr);

    TCustomEdit* CodeEdit = nullptr;                // the edit of the same form that holds the code
    QString NameQuery;                              // SELECT of the name; %1 is the code, %2 the session's company
    std::function<QString(const QString&)> NameOf;  // instead of NameQuery, for codes without a table

    void ShowName();

protected:
    void Loaded() override;
};
