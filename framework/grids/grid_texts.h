#pragma once

// Translates the grids' built-in texts into the language of the session.
void LocalizeGridTexts();
