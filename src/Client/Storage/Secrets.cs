using System.Security.Cryptography;
using System.Text;

namespace Duzu;

/// <summary>
/// Encrypts what must not lie readable in the settings, with a key file that only this user can read. It guards copied
/// or shared settings, not against programs that run as the user; an operating system's key store would.
/// </summary>
internal static class Secrets
{
    private const string Mark = "aes1:";
    private const int NonceLength = 12, TagLength = 16;
    private static readonly Lock lock_ = new();
    private static (string Path, byte[] Key)? key_;

    public static string Encrypt(string text)
    {
        if (text == "") return "";
        var plain = Encoding.UTF8.GetBytes(text);
        var sealed_ = new byte[NonceLength + TagLength + plain.Length];
        var nonce = sealed_.AsSpan(0, NonceLength);
        RandomNumberGenerator.Fill(nonce);
        using var aes = new AesGcm(Key(), TagLength);
        aes.Encrypt(nonce, plain, sealed_.AsSpan(NonceLength + TagLength), sealed_.AsSpan(NonceLength, TagLength));
        return Mark + Convert.ToBase64String(sealed_);
    }

    /// <summary>Text without our mark was stored before there was encryption. What can't be opened reads as empty.</summary>
    public static string Decrypt(string text)
    {
        if (!text.StartsWith(Mark, StringComparison.Ordinal)) return text;
        try
        {
            var sealed_ = Convert.FromBase64String(text[Mark.Length..]).AsSpan();
            var plain = new byte[sealed_.Length - NonceLength - TagLength];
            using var aes = new AesGcm(Key(), TagLength);
            aes.Decrypt(sealed_[..NonceLength], sealed_[(NonceLength + TagLength)..], sealed_.Slice(NonceLength, TagLength), plain);
            return Encoding.UTF8.GetString(plain);
        }
        catch (Exception exception) when (exception is CryptographicException or FormatException or OverflowException or ArgumentException)
        {
            TWLogger.LogException(exception);
            return "";
        }
    }

    private static byte[] Key()
    {
        lock (lock_)
        {
            var path = AppFolder.Inside("device.key");
            if (key_ is { } known && known.Path == path) return known.Key;
            var key = File.Exists(path) ? File.ReadAllBytes(path) : [];
            if (key.Length != 32)
            {
                key = RandomNumberGenerator.GetBytes(32);
                var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
                if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
                File.Delete(path);
                using var file = new FileStream(path, options);
                file.Write(key);
                file.Flush(true);
            }
            key_ = (path, key);
            return key;
        }
    }
}
