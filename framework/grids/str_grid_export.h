#pragma once

class TStrGrid;

// What the items of a string grid's menu "Gönder" do, by their tags: opens its cells as a workbook, or for a word
// processor as a page.
void SendStringGrid(TStrGrid& grid, int kind);
