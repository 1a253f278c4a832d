#pragma once

// Where the session works, for the general product line, which alone has branches.
struct SessionBranch {
    int Code = 0;
    int BusinessUnit = -1;
    bool IsHeadOffice = false;

    static SessionBranch Read();  // these usual values in the other lines
};
