#pragma once

class TBasisZelForm;

// Where the user had a window and how large: kept for each program and class of form, until another version of the
// module comes. Whoever holds Ctrl down while it opens gets it as it was designed.
void SaveFormLayout(const TBasisZelForm& form);
void LoadFormLayout(TBasisZelForm& form);
