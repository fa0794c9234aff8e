using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Duzu;

public static partial class Utils
{
    /// <summary>
    /// Cuts a text that is longer than <paramref name="length"/> to exactly that length, with dots at its end. An emoji counts as one letter, as does a
    /// letter with its marks.
    /// </summary>
    public static string TruncateString(string? text, int length = 10, string prefix = "...")
    {
        if (string.IsNullOrEmpty(text)) return "";
        text = Encoding.UTF8.GetString(Encoding.UTF8.GetBytes(text));
        var letters = new StringInfo(text);
        return length >= letters.LengthInTextElements
            ? text
            : letters.SubstringByTextElements(0, length - (prefix.Length < length ? prefix.Length : 0)) + prefix;
    }

    public static string EndSubstring(string? text, int length)
    {
        if (text == null) return "null";
        if (text.Length < length) return "error";
        try { return text[^length..]; }
        catch (ArgumentOutOfRangeException exception)
        {
            TWLogger.LogException(exception);
            return "excp";
        }
    }

    public static void MoveToFirst<T>(IList<T> list, T item)
    {
        if (list.IndexOf(item) is not (> 0 and var at)) return;
        list.RemoveAt(at);
        list.Insert(0, item);
    }
    public static string Base64UrlEncode(byte[]? input) => input == null ? "" : Convert.ToBase64String(input).TrimEnd('=').Replace('+', '-').Replace('/', '_');

    public static string Base64UrlDecode(string? input)
    {
        if (string.IsNullOrEmpty(input)) return "";
        var base64 = input.Replace('-', '+').Replace('_', '/');
        return Encoding.UTF8.GetString(Convert.FromBase64String(base64 + (base64.Length % 4) switch { 2 => "==", 3 => "=", _ => "" }));
    }

    /// <summary>The S256 challenge of a browser sign-in.</summary>
    public static string GenerateCodeChallenge(string? codeVerifier) =>
        string.IsNullOrEmpty(codeVerifier) ? "" : Base64UrlEncode(SHA256.HashData(Encoding.UTF8.GetBytes(codeVerifier)));

    public static string GenerateRandomBase64Url(int byteLength) => byteLength < 1 ? "" : Base64UrlEncode(RandomNumberGenerator.GetBytes(byteLength));

    /// <summary>Decodes a part of an address. A plus sign stays a plus sign.</summary>
    public static string DecodeURL(string path) => Uri.UnescapeDataString(path);
}
