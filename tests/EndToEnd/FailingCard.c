// The system's OpenGL, until a file appears at $CARD_FAILS: from then on the graphics card shows nothing and tells of a reset.
#define _GNU_SOURCE
#include <dlfcn.h>
#include <stdlib.h>
#include <string.h>
#include <unistd.h>

typedef void *(*find)(const char *name);
typedef void (*swap)(void *display, unsigned long window);

static int has_failed(void) { return access(getenv("CARD_FAILS"), F_OK) == 0; }
static unsigned get_reset_status(void) { return has_failed() ? 0x8255 : 0; }

static void *find_real(const char *name) { return ((find)dlsym(RTLD_NEXT, "glXGetProcAddressARB"))(name); }

static void swap_buffers(void *display, unsigned long window)
{
    if (!has_failed()) ((swap)find_real("glXSwapBuffers"))(display, window);
}

void *glXGetProcAddressARB(const char *name)
{
    if (strcmp(name, "glGetGraphicsResetStatusARB") == 0) return get_reset_status;
    if (strcmp(name, "glXSwapBuffers") == 0) return swap_buffers;
    return find_real(name);
}
