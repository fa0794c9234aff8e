namespace Duzu;

/// <summary>Game servers may scramble the next dice, so that they can't be read off the wire.</summary>
public static class GameNumbers
{
    /// <summary>The room's number, made from every other character of its id.</summary>
    public static int getRoomNum(string? s)
    {
        long value = 0;
        for (var i = 0; i < (s?.Length ?? 0); i += 2) value = unchecked(value * 10 + s![i]);
        return (int)(value % 1_000_000);
    }

    /// <summary>The plain value of a scrambled number; a <paramref name="temp_val"/> of 0 means it is plain already.</summary>
    public static int decodeNum(int num, int temp_val, int roomId)
    {
        if (temp_val == 0) return num;
        var last = temp_val % 100;
        var swapped = last / 10 + last % 10 * 10;
        var divisor = unchecked(roomId + swapped * (temp_val / 1000));
        return divisor == 0 ? 0 : unchecked((int)((long)num / divisor));
    }
}
