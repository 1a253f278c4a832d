#pragma once

// Whether the next report form that this thread creates gets the classic book.
inline thread_local bool ThreadUsesClassicBook = true;
