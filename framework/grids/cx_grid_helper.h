#pragma once

#include <functional>

#include "platform/runtime/text.h"

class TcxGrid;
class TObject;

// What the default menu of a grid offers.
struct GridPopup {
    std::function<QString()> layoutKey;  // without one there are no layout items
    bool filterRow = false;
    bool keepsFormItems = false;  // else an item of the form makes way for one of the same caption
};
// Behind the items of the grid's menu, which is made when there is none.
void GenerateGridPopup(TcxGrid& grid, const GridPopup& popup);

// What tells one user's layout of a grid from all others: form, database, grid, user, product, module and program.
QString GridLayoutKey(const TcxGrid& grid);

// Menu, export and layouts for a plain grid, as the framework's own grids have them.
class TCustomCxGridHelper {
public:
    explicit TCustomCxGridHelper(TcxGrid& grid) : grid_(grid) {}

    QString GetRegKey() const;
    void GenerateDefaultPopup(bool keepsFormItems = false) const;
    void SendToExcel() const;
    void SaveLayoutGrid() const;
    void LoadLayoutGrid() const;
    void DeleteLayoutGrid() const;
    TObject* GetItem(int Index) const;  // of a grid that is bound to a list; else null

private:
    TcxGrid& grid_;
};
