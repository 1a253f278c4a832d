#pragma once

class TForm;

// Makes a form that isn't shown yet as large as the screen, with room for its title.
void FillWorkArea(TForm& form);
