#pragma once

class QMenu;
class QMenuBar;
class TImageList;
class TMainMenu;
class TMenuItem;

// Shows the items below `parent`. The items of a submenu are added when it opens.
void FillMenu(QMenu& menu, const TMenuItem& parent, TImageList* images);
void FillMenuBar(QMenuBar& bar, const TMainMenu& menu);
