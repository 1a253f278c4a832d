#pragma once

// Gives the grids the language of the session for the texts that they show by themselves.
void LocalizeGridTexts();
