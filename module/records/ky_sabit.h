#pragma once

#include "module/records/ky_sabit.form.h"
#include "module/shell/table_editor_form.h"

// The items whose value or amount is the same for an employee every month. They must belong to his wage code, as it is
// defined in the company's current month.
class Tky_sabit : public TTableEditorForm, public Tky_sabitComponents {
    Q_OBJECT

public:
    Tky_sabit(TComponent* owner, QString employee, QString wageCode);

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormClose(TObject* Sender, TCloseAction& Action);
    void tipChange(TObject* Sender);
    void sira_noExit(TObject* Sender);
    void sabitkykBeforePost(TObject* Sender);
    void sabitkyk_dsStateChange(TObject* Sender);
    void sabitkyk_dsDataChange(TObject* Sender, TField* Field);
    void sabitkyk_gridWriteData(int Row);
    void RowButtonClick(TObject* Sender);

protected:
    bool CanCreateFormNavigator() const override { return false; }  // the window has buttons of its own

private:
    QString ItemsOfWageCodeCondition(int kind) const;
    std::optional<QString> ItemName(int kind, int number) const;
    void CheckItem(int number) const;

    QString employee_, wageCode_;
};

void ShowKySabitForm(const QString& SicilNo, const QString& HesapKodu, int Yil, int Ay);
