#pragma once

#include <QString>

class TDataSource;
class TStrings;
class TZelComboBox;
class TZelvarGrid;

// Makes the columns of a list match the form's fields of `source`. A list without columns gets one for each field. A
// column without a title gets the field's caption. Decimals follow the field, and a value that is chosen from items is
// shown as its item.
void CompleteColumns(TZelvarGrid& list, const TDataSource& source);

// Fills the box with the rows of a SELECT, whose first column holds the values and whose second column holds the texts.
// Before them comes an empty item for 0.
void FillWithRows(TZelComboBox& box, const QString& select);
// Sets the items of a choice to the texts with these numbers.
void SetItemCaptions(TStrings& items, std::initializer_list<int> texts);
