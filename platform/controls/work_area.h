#pragma once

#include <QSize>

class TForm;

// Makes a form that isn't shown yet as large as the screen, with room for its title.
void FillWorkArea(TForm& form);
// How large a form can be that is centred without its frame, which shall be seen, too.
QSize RoomInWorkArea(const TForm& form);
