/*
 * Computes a checksum with one table lookup for each byte, in place of eight steps for its bits.
 */
namespace Engine;

public static class Checksum
{
    private static readonly uint[] table_ = [.. Enumerable.Range(0, 256).Select(static i =>
    {
        var value = (uint)i;
        for (var bit = 0; bit < 8; bit++) value = (value & 1) != 0 ? 0xEDB88320 ^ (value >> 1) : value >> 1;
        return value;
    })];

    /// <summary>The CRC-32 of zip files.</summary>
    public static uint Crc32(ReadOnlySpan<byte> bytes)
    {
        // Starts from all ones and is inverted at the end, so empty input gives 0.
        var value = uint.MaxValue;
        foreach (var b in bytes) value = table_[(byte)(value ^ b)] ^ (value >> 8);
        return ~value;
    }
}
