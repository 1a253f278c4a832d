#pragma once

#include <functional>

#include "platform/runtime/text.h"

class TcxGrid;
class TObject;

// Options for the default menu of a grid.
struct GridPopup {
    std::function<QString()> layoutKey;  // name under which layouts are stored; without it there are no layout items
    bool filterRow = false;
    bool keepsFormItems = false;  // otherwise a new item replaces the form's item of the same caption
};
// Appends the default items to the grid's pop-up menu, which is created when there is none.
void GenerateGridPopup(TcxGrid& grid, const GridPopup& popup);

// The key of one user's layout of a grid: form, database, grid, user, product, module and program.
QString GridLayoutKey(const TcxGrid& grid);

// Gives a plain grid the menu, export and layouts that the framework's own grids have.
class TCustomCxGridHelper {
public:
    explicit TCustomCxGridHelper(TcxGrid& grid) : grid_(grid) {}

    QString GetRegKey() const;
    void GenerateDefaultPopup(bool keepsFormItems = false) const;
    void SendToExcel() const;
    void SaveLayoutGrid() const;
    void LoadLayoutGrid() const;
    void DeleteLayoutGrid() const;
    TObject* GetItem(int Index) const;  // object behind that row; null when the grid is not bound to a list

private:
    TcxGrid& grid_;
};
