#pragma once

#include "framework/foundation/session_types.h"
#include "platform/controls/form.h"
#include "platform/grids/cx_grid_column.h"

class TCanvas;

enum TPropType { ptString, ptDate, ptInteger, ptDouble, ptLink };
enum TGridColumnFooterKind { fkNone, fkSum, fkMin, fkMax, fkCount, fkAvarage };

struct TGridColumn {
    QString Caption;  // if empty, the field's name is shown
    TFieldType FieldType = ftString;
    QString FieldName;
    int Width = 80;
    TControl::TAlignment Alignment = TControl::taLeftJustify;
    bool Visible = true;
    TPropType PropertiesType = ptString;
    bool Edit = false;
    int FieldSize = 100;
    TZDSType ZDSType = zdstNone;
    TGridColumnFooterKind FooterKind = fkNone;
    int GroupIndex = -1;
    Event<TCanvas&, TcxGridTableView&, int /*record*/> DrawCell;  // may change the brush and the font
    TcxStyle Styles;
    Event<TcxGridTableView&, int /*record*/> CellClick;
};

// A field of the filter page, where the user narrows the rows before they are read.
struct TGridFilter {
    QString FieldName;  // of one of the columns
    QString Caption;
    TNotifyEvent OnRehberCall;  // if set, the edit has a look-up button; the event's sender is that TRehberBtn
    int ColumnIndex = -1;       // set by the box, like FilterValue
    QString FilterValue;
    int CaptionWidth = 150;
};

struct TGridRow {
    QString name;
    QString value;
};

// What the selection box shows, and what the user picked in it:
//
//   TZelGridBoxParams box(this);
//   box.Caption = u"Ücret Kodları"_s;
//   box.SQL = u"SELECT KOD, ACIKLAMA FROM UCRETKOD"_s;
//   box.AddGridBoxColumn({.Caption = u"Kod"_s, .FieldName = u"KOD"_s});
//   box.ReturnField = u"KOD"_s;
//   box.SelectionField = true;
//   if (ShowGridBox(box) && box.ReturnValue == 1) use(box.ResultValues());
struct TZelGridBoxParams {
    explicit TZelGridBoxParams(TComponent* owner, int PProgNo = -1);  // -1 for the running program

    void AddGridBoxColumn(TGridColumn column) { Columns.push_back(std::move(column)); }
    QString GetKeyFields() const { return KeyFields.isEmpty() ? ReturnField : KeyFields; }
    QStringList ResultValues() const;  // the first value of each result

    TComponent* AOwner;
    int ZelvarProgramNo;
    QString Caption;

    // --- Rows, read by `SQL` or taken from `ListSource`, which has a text for each column ---
    QString SQL;
    std::vector<QStringList> ListSource;
    std::vector<TGridColumn> Columns;
    bool AutoCreateColumns = false;  // one for each field of the statement
    std::vector<TGridFilter> Filters;
    QString KeyFields;

    // --- Selecting rows ---
    bool SelectionField = false;  // adds check boxes, so that several rows can be picked
    int MaxAllowedSelection = -1;
    QStringList PreSelectedList;  // rows that are ticked at first, by their return field
    bool SelectionFieldDefaultValueForAll = false;
    // If both are set, only rows with this value in this field can be ticked.
    QString SelectableInfoFieldName;
    QString SelectableInfoTrueValue;
    bool DblClkOk = true;
    QString ReturnField;
    bool ReturnRow = false;  // returns all columns of a row

    // --- Appearance ---
    int Width = 460;  // after closing, the size that the user left
    int Height = 500;
    TForm::TBorderStyle FormBorderStyle = TForm::bsSingle;
    bool ShowModal = true;
    bool ShowButtons = true;
    bool FilterRow = false;
    bool ApplyBestFit = true;
    bool ColumnAutoWidth = true;
    bool ColumnMoving = false;
    bool GroupByBox = false;
    bool CellAutoHeight = false;
    bool HideSelection = false;
    bool ShowDefaultPopUp = true;
    bool FilterSelectionField = false;
    int SelectionFieldWidth = 0;
    int ViewTag = 0;
    Event<> SentToExcel;  // if set, replaces the box's own export

    // --- Results ---
    int ReturnValue = 0;  // 1 when the user confirmed, else -1
    // The picked rows, in the order in which they were read. A row has only the return field, or every column if
    // ReturnRow is set.
    std::vector<std::vector<TGridRow>> ResultList;
};

// Returns false and tells the user if there is nothing to show. A box that is not modal works with a copy of the
// parameters and frees itself.
bool ShowGridBox(TZelGridBoxParams& Params);
