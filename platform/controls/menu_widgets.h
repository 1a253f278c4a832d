#pragma once

class QMenu;
class QMenuBar;
class TImageList;
class TMainMenu;
class TMenuItem;

// Shows the items below `parent`; theirs are added when they open.
void FillMenu(QMenu& menu, const TMenuItem& parent, TImageList* images);
void FillMenuBar(QMenuBar& bar, const TMainMenu& menu);
