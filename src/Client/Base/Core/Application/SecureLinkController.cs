using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Duzu;

/// <summary>
/// Links that don't show what they lead to. Every copy of the game can read them, so they prove nothing: what they ask for is
/// treated like that of any other link.
/// </summary>
public static class SecureLinkController
{
    private sealed class DeepLinkPayload
    {
        /// <summary>Whose link it is.</summary>
        public int pf;
        public string data = "";
    }

    internal const string CUSTOM_ENCRYPTED_DATA = "ced";
    /// <summary>The data is a link of the game's own.</summary>
    private const int OfTheGame = 1;
    private const int KeyLength = 32;

    private static readonly byte[] noVector_ = new byte[16];

    private static Aes Cipher
    {
        get
        {
            var aes = Aes.Create();
            aes.Key = Encoding.ASCII.GetBytes(Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(ConfigurationController.Instance.BaseConfiguration.LinkKey)))[..KeyLength]);
            return aes;
        }
    }

    /// <param name="link">What it asks for, by the keys of <see cref="LinkRoutes"/>.</param>
    public static string GenerateSecureUrl(IReadOnlyDictionary<string, string> link)
    {
        using var aes = Cipher;
        var inner = Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes(Records.WriteTyped(new DeepLinkPayload { pf = OfTheGame, data = Records.WriteTyped(link) })), noVector_));
        return $"tokkara://open?{CUSTOM_ENCRYPTED_DATA}={Uri.EscapeDataString(Convert.ToBase64String(Encoding.UTF8.GetBytes(inner)))}";
    }

    /// <summary>Null for what isn't one.</summary>
    public static Dictionary<string, string>? DecodeAndDecrypt(string encryptedData)
    {
        try
        {
            using var aes = Cipher;
            var text = Encoding.UTF8.GetString(aes.DecryptCbc(Convert.FromBase64String(Encoding.UTF8.GetString(Convert.FromBase64String(encryptedData))), noVector_));
            return Records.ReadTyped<DeepLinkPayload>(text) is { pf: OfTheGame } payload ? Records.ReadTyped<Dictionary<string, string>>(payload.data) : null;
        }
        catch (Exception exception) when (exception is FormatException or CryptographicException or JsonException) { return null; }
    }
}

public sealed class SecureLinkFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new LinkRoute(SecureLinkController.CUSTOM_ENCRYPTED_DATA, (data, _) =>
        {
            if (SecureLinkController.DecodeAndDecrypt(data) is { } link && !link.ContainsKey(SecureLinkController.CUSTOM_ENCRYPTED_DATA)) LinkRoutes.Follow(link);
        }) { Order = -1 },
    ];
}
