using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Duzu;

/// <summary>The encrypted part of a link.</summary>
public sealed class DeepLinkPayload
{
    /// <summary>The number of the <see cref="SecureLink"/> that gets the data.</summary>
    public int pf;
    public string data = "";
}

/// <summary>A feature with encrypted links: one of its rows.</summary>
/// <param name="Feature">The feature's number, the same in every copy of the game.</param>
/// <param name="Key">The key of the <see cref="LinkRoute"/> that gets the data.</param>
public sealed record SecureLink(int Feature, string Key);

/// <summary>
/// Makes and reads links that don't show what they lead to. Every copy of the game can read them, so they prove nothing: what they ask for is treated like that
/// of any other link.
/// </summary>
public static class SecureLinkController
{
    internal const string CUSTOM_ENCRYPTED_DATA = "ced";
    /// <summary>The number by which the data is a link of the game's own, and not for a feature.</summary>
    public const int OfTheGame = 1;
    private const int KeyLength = 32;

    private static readonly byte[] noVector_ = new byte[16];
    private static readonly SecureLink[] all_ = [.. FeatureList.Rows<SecureLink>()];

    private static Aes Cipher
    {
        get
        {
            var aes = Aes.Create();
            aes.Key = Encoding.ASCII.GetBytes(HashSHA256(ConfigurationController.Instance.BaseConfiguration.LinkKey)[..KeyLength]);
            return aes;
        }
    }

    private static string HashSHA256(string input) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(input)));

    private static string EncryptAES(string plainText)
    {
        using var aes = Cipher;
        return Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes(plainText), noVector_));
    }

    private static string DecryptAES(string cipherText)
    {
        using var aes = Cipher;
        return Encoding.UTF8.GetString(aes.DecryptCbc(Convert.FromBase64String(cipherText), noVector_));
    }

    /// <summary>Makes a link that invites by the player's code, and brings encrypted data to a feature.</summary>
    public static string GenerateSecureUrl(int feature, object featureData)
    {
        var sealedData = EncryptAES(Records.WriteTyped(new DeepLinkPayload { pf = feature, data = Records.Write(featureData) }));
        var link = PromoController.GenerateReferralLinkForCoop(UserController.GetCurrentUser()?.PromoCode ?? "");
        return $"{link}{(link.Contains('?') ? '&' : '?')}{CUSTOM_ENCRYPTED_DATA}={Convert.ToBase64String(Encoding.UTF8.GetBytes(sealedData))}";
    }

    /// <summary>Reads the encrypted part of a link; null when it isn't one.</summary>
    public static DeepLinkPayload? DecodeAndDecrypt(string encryptedData)
    {
        try { return Records.ReadTyped<DeepLinkPayload>(DecryptAES(Encoding.UTF8.GetString(Convert.FromBase64String(encryptedData)))); }
        catch (Exception exception) when (exception is FormatException or CryptographicException or JsonException) { return null; }
    }

    internal static void ConsumeDeeplinkPayload(DeepLinkPayload payload)
    {
        if (payload.pf == OfTheGame)
        {
            var link = JSONNode.ParseOrNone(payload.data).Entries.ToDictionary(part => part.Key, part => part.Value.Text);
            // An encrypted link that holds another encrypted link leads nowhere.
            if (!link.ContainsKey(CUSTOM_ENCRYPTED_DATA)) LinkRoutes.Follow(link);
        }
        else if (Array.Find(all_, link => link.Feature == payload.pf) is { } route)
            LinkRoutes.Follow(new Dictionary<string, string> { [route.Key] = payload.data });
    }
}
