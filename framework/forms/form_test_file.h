#pragma once

class TForm;

// Testers save what a window shows to a text file, in order to compare it with a later version.

bool WritesTestFiles();  // whether the program was started with the switch CREATETESTFILE
// Writes the file only with this switch and the developers' own customer number.
void WriteTestFileIfEnabled(TForm& form);
// Asks for the file's name. The file is written below the root folder, to TestFiles and a folder named after the
// database's version.
void WriteTestFile(TForm& form);
