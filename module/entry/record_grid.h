#pragma once

#include "platform/controls/string_grid.h"

// The rows of a select, to be read.
class TRecordGrid : public TStringGrid {
    Q_OBJECT

public:
    explicit TRecordGrid(TComponent* owner = nullptr);

    struct Column {
        QString field;
        QString title;
        int width = 80;
        int decimals = -1;  // of a number; texts and dates have none
    };
    void SetColumns(std::vector<Column> columns);
    void Fill(const QString& select);
    // Makes the row current that begins with this text, if there is one.
    void Mark(const QString& first);
    // Of the current row; nothing where there is none.
    QString Current(int column) const { return rows_ ? Cells(column, Row()) : QString(); }

protected:
    void DrawCell(TCanvas& canvas, int col, int row, const QRect& place, TGridStates state) override;

private:
    std::vector<Column> columns_;
    int rows_ = 0;
};
