#pragma once

#include <QString>

class TDataSource;
class TStrings;
class TZelComboBox;
class TZelvarGrid;

// Makes a list look like the form's fields of that data source. Without columns it gets one for each of them. A column
// takes the title that it lacks and its decimals from its field, and shows a chosen value as its item.
void CompleteColumns(TZelvarGrid& list, const TDataSource& source);

// The items of a box are the select's second column, their values its first; before them stands an empty one for 0.
void FillWithRows(TZelComboBox& box, const QString& select);
// Each item of a choice becomes the text of that number.
void SetItemCaptions(TStrings& items, std::initializer_list<int> texts);
