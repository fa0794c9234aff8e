using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Gives the memory of freed pictures back to the system. Linux's C library would keep it for other pictures, which are rarely of the same size.
/// </summary>
internal static unsafe class FreedMemory
{
    private const int LeastGivenBack = -3, Megabyte = 1 << 20;

    /// <summary>From now on large pieces go back to the system at once. Other C libraries do so anyway, and have no such call.</summary>
    public static void GiveBack()
    {
        if (OperatingSystem.IsLinux() && NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "mallopt", out var set))
            ((delegate* unmanaged[Cdecl]<int, int, int>)set)(LeastGivenBack, Megabyte);
    }
}
