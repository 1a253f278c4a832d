#pragma once

class TForm;

// Those who test the suite's windows keep what one shows in a text file, to compare it with a later version.

bool WritesTestFiles();  // the program was started for that
// Only for the makers' own customer number.
void WriteTestFileIfEnabled(TForm& form);
// Asks for its name; it lies below the root folder, in TestFiles and the folder of the database's version.
void WriteTestFile(TForm& form);
