/*
 * Asks the allocator how many bytes are in use: the sanitizer's own where SLOTSZUMO_SANITISE is
 * set, else the C library's.
 */
#include "tests/Memory.h"

#include <malloc.h>

#ifdef SLOTSZUMO_SANITISE
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
#endif

std::size_t zumo::tests::allocated() {
#ifdef SLOTSZUMO_SANITISE
    return __sanitizer_get_current_allocated_bytes();
#else
    return mallinfo2().uordblks;
#endif
}
