using System.Security.Cryptography;
using System.Text;

namespace Duzu.Backend.Store;

/// <summary>Makes versions by which a client knows whether it has a document already: a changed text has another version.</summary>
internal static class DocumentVersion
{
    public static string Of(string text, int length = 16) => Convert.ToHexStringLower(Hash(text))[..length];
    public static string Of(JSONNode document) => Of(document.ToString());
    public static string Of(object record) => Of(Records.Write(record));

    /// <summary>The version of a document as a number.</summary>
    public static int Number(object record) => Number(Records.Write(record));
    public static int Number(string text) => BitConverter.ToInt32(Hash(text)) & int.MaxValue;

    public static void Set(EventConfig config) => config.Version = new() { MajorVersion = 1, MinorVersion = Number(config) };

    private static byte[] Hash(string text) => SHA256.HashData(Encoding.UTF8.GetBytes(text));
}
