/*
 * Declares the window class for entering payroll items in a grid with employees as rows. Its
 * public handlers serve the lookups, the item lists, the page control and the grid's own
 * callbacks, while the private helpers choose the items, build the columns, fill the rows and
 * store them through a BatchRun. The handlers share the state kept at the end of the class: the
 * loaded code, the employee count, the cell being edited, the dragged row and the input flag.
 */
#pragma once

#include "module/inputs/month/hizli_puantaj_girisi.h"
#include "module/inputs/month/hizli_puantaj_girisi_form.form.h"
#include "module/shell/pchild_form.h"

// The class takes both types by reference alone, so these declarations suffice and their headers
// stay out of this one.
class BatchRun;
class TBordroGlobalQueries;

// Program 247: some items of many employees, typed in one grid and stored together.
class THizliPuantajGirisiFrm : public TPFormChild, public THizliPuantajGirisiFrmComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void pcHizliPuantajChange(TObject* Sender);
    void heskodExit(TObject* Sender);
    void heskod_rehberClick(TObject* Sender);
    void sicilno1Exit(TObject* Sender);
    void sicilno1_rehberClick(TObject* Sender);
    void sicilno2_rehberClick(TObject* Sender);
    void sicilno_rehberClick(TObject* Sender);
    void sicilNoExit(TObject* Sender);
    void GorevRClick(TObject* Sender);
    void ItemListDblClick(TObject* Sender);
    void btnHepsiClick(TObject* Sender);
    void btnHicbiriClick(TObject* Sender);
    void editDegerExit(TObject* Sender);
    void tbDegKaydetClick(TObject* Sender);
    void tbTekPuantajYansitClick(TObject* Sender);
    void tbTumPuantajYansitClick(TObject* Sender);
    // AllowChange is a reference, so the handler can keep the user on the current page by setting
    // it to false.
    void pcHizliPuantajChanging(TObject* Sender, bool& AllowChange);
    void ncgPuantajGirisFindControl(TObject* Sender, int ACol, TWinControl*& Control);
    // Value is read-only here but writable in ncgPuantajGirisSetDataValue, so text can be handed
    // back to the grid only there.
    void ncgPuantajGirisGetDataValue(TObject* Sender, int ACol, int ARow, const QString& Value);
    void ncgPuantajGirisSetDataValue(TObject* Sender, int ACol, int ARow, QString& Value);
    void ncgPuantajGirisMouseDown(TObject* Sender, TMouseButton Button, TShiftState Shift, int X, int Y);
    void ncgPuantajGirisMouseUp(TObject* Sender, TMouseButton Button, TShiftState Shift, int X, int Y);
    bool HasUnsavedInput() override;

protected:
    void KeyDown(quint16& key, TShiftState shift) override;

private:
    std::array<TCheckListBox*, 4> ItemLists() const;  // in the order of TIP
    TCheckListBox& ListAbove(TObject* button) const;
    void ShowPage(TTabSheet* page);
    bool CheckWageCode();  // moves the focus to the field if the code is unknown
    void LoadItems();
    void SelectItems();
    QString FromEmployeesSql() const;
    QString EmployeeOrderSql() const;
    void BuildColumns();
    void FillRows();
    QString EmployeeNumberAt(int row) const;
    void ChangeCell(int col, int row, const QString& text);
    void CopyToAllRows(int col);
    void SetHasInput(bool hasInput);
    void Store(BatchRun& run);
    void StoreRow(BatchRun& run, int row, const TBordroGlobalQueries& parameters,
                  const std::vector<QSet<QString>>& employeesWithLine);

    THizliPuantajGirisiInfo info_;
    QString loadedCode_;
    // Bound loops over employees by this count, not by the grid's rows: with 0 employees the grid
    // would still yield one row.
    int employees_ = 0;  // number of listed employees; the grid has a row even if it is 0
    // The inherited constructors know nothing of these members, so the initialisers here give a
    // new form defined values.
    int editedCol_ = 0, editedRow_ = 0;
    int draggedRow_ = 0;
    bool hasInput_ = false;
};
