#pragma once

class TBasisZelForm;

// Save and restore the position and size that the user gave a window. They are kept for each program and class of form,
// until the module's version changes. If the user holds Ctrl while the form opens, it opens as it was designed.
void SaveFormLayout(const TBasisZelForm& form);
void LoadFormLayout(TBasisZelForm& form);
