/*
 * Draws a square bitmap from the SHA-256 hash of an account's name, so that a name gets the same
 * picture each time and nothing is stored.
 */
using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Duzu.Backend.Accounts;

/// <summary>The face of a test account: a pattern of its own, alike on its left and right.</summary>
internal static class TestPicture
{
    /// <summary>
    /// A side is 7 * 16 = 112 pixels, so a row takes 336 bytes, a multiple of 4 as bitmaps demand,
    /// and needs no padding.
    /// </summary>
    private const int Fields = 7, FieldSize = 16, Size = Fields * FieldSize, Header = 54;

    /// <returns>A bitmap, the simplest there is.</returns>
    public static byte[] Of(string account)
    {
        var seed = SHA256.HashData(Encoding.UTF8.GetBytes(account));
        byte[] ink = [(byte)(60 + seed[0] / 2), (byte)(60 + seed[1] / 2), (byte)(60 + seed[2] / 2)], paper = [0xD8, 0xEE, 0xFA];
        var file = new byte[Header + Size * Size * 3];
        (file[0], file[1]) = ((byte)'B', (byte)'M');
        foreach (var (at, value) in new[] { (2, file.Length), (10, Header), (14, 40), (18, Size), (22, Size), (26, 1 | 24 << 16) })
            BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(at), value);
        for (var y = 0; y < Size; y++)
            for (var x = 0; x < Size; x++)
            {
                var (row, column) = (y / FieldSize, x / FieldSize);
                // The outer ring stays paper. Columns 1 to 5 read hash bytes 1, 2, 3, 2, 1 of
                // their row, which mirrors the halves; the highest index is 5 * 4 + 3 = 23 of 32.
                var isInked = row is > 0 and < Fields - 1 && column is > 0 and < Fields - 1 && seed[row * 4 + Math.Min(column, Fields - 1 - column)] % 2 == 0;
                (isInked ? ink : paper).CopyTo(file, Header + (y * Size + x) * 3);
            }
        return file;
    }
}
