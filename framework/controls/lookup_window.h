#pragma once

#include "framework/controls/lookup_window.form.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/lookups.h"
#include "platform/controls/form.h"

class TDataSet;

// The column titles and the rows of a look-up. The rows are sorted by the first column.
QStringList LookupTitles(const TLookup& lookup);
std::vector<QStringList> ReadLookupRows(const TLookup& lookup);

// The window of a look-up: typing narrows the rows, Enter or a double click picks one.
class TLookupWindow : public TForm, public TLookupWindowComponents {
    Q_OBJECT

public:
    using TForm::TForm;

    // Returns the value of the picked row, or an empty text if the user picked none. Several columns are separated by
    // ";".
    static QString Pick(const TLookup& lookup) { return Pick(lookup, ReadLookupRows(lookup)); }
    static QString Pick(const TLookup& lookup, std::vector<QStringList> rows);
    // Shows one record as a list of column titles and values.
    static void ShowRecord(const TQuickView& view);

    void AraChange(TObject* Sender);
    void AraKeyDown(TObject* Sender, quint16& Key, TShiftState Shift);
    void ListeDblClick(TObject* Sender);
    void ListeResize(TObject* Sender);
    void TamamClick(TObject* Sender);

private:
    using Row = QStringList;

    void ShowTitles(const QStringList& titles);
    void ShowRows();
    void SizeColumns();

    std::vector<Row> rows_;
    std::vector<const Row*> shown_;
    int returnCount_ = 1;
    int lastColumn_ = 0;  // width that the texts of the last column need
};
