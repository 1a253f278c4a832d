#pragma once

// The branch in which the session works. Only the general product line has branches.
struct SessionBranch {
    int Code = 0;
    int BusinessUnit = -1;
    bool IsHeadOffice = false;

    static SessionBranch Read();  // returns the default values in the other lines
};
