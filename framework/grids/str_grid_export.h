#pragma once

class TStrGrid;

// Runs an item of a string grid's menu "Gönder"; `kind` is the item's tag. Opens the cells as a workbook, or as a page
// in a word processor.
void SendStringGrid(TStrGrid& grid, int kind);
