using System.Security.Cryptography;
using System.Text;

namespace Duzu;

/// <summary>
/// Encrypts what must not lie readable in the settings, with a key file that only this user can read. It guards copied
/// or shared settings, not against programs that run as the user; an operating system's key store would. Without the key a
/// guest's account is lost: each of two files holds it, with a sum that tells whether it's whole.
/// </summary>
internal static class Secrets
{
    private const string Mark = "aes1:", Copy = ".copy";
    private const int KeyLength = 32, NonceLength = 12, TagLength = 16;
    private static readonly Lock lock_ = new();
    private static string path_ = "";
    private static byte[] key_ = [];
    private static bool isStored_;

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

    /// <summary>Decrypts a stored text; null when it can't be opened. Text without our mark was stored before there was encryption.</summary>
    public static string? Decrypt(string text)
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
            // The player is asked what to do.
            TWLogger.Log($"A stored secret can't be opened: {exception.Message}");
            return null;
        }
    }

    /// <summary>Stores the key as soon as the disk has room: without it the stored secrets can't be read after a restart.</summary>
    public static void KeepKey()
    {
        if (!isStored_ && path_ != "") Key();
    }

    /// <summary>The key. One that can't be stored, as on a full disk, keeps nobody from playing.</summary>
    private static byte[] Key()
    {
        lock (lock_)
        {
            var path = AppFolder.Inside("device.key");
            if (path_ != path)
            {
                var files = SafeFile.WaitFor(path, () => ReadBoth(path));
                key_ = Array.Find(files, IsWhole)?[..KeyLength] ?? (files[0].Length == KeyLength ? files[0] : RandomNumberGenerator.GetBytes(KeyLength));
                isStored_ = files.All(file => IsWhole(file) && file.AsSpan().StartsWith(key_));
                path_ = path;
            }
            if (!isStored_) isStored_ = Try(() => { Write(path, key_); Write(path + Copy, key_); });
            return key_;
        }
    }

    /// <summary>Whether a key file is complete. Earlier versions wrote the key without its sum.</summary>
    private static bool IsWhole(byte[] file) =>
        file.Length == KeyLength + SHA256.HashSizeInBytes && SHA256.HashData(file.AsSpan(0, KeyLength)).AsSpan().SequenceEqual(file.AsSpan(KeyLength));

    /// <summary>Reads both copies of the key file. One that can't be read counts as empty when the other has the key.</summary>
    private static byte[][] ReadBoth(string path)
    {
        Exception? held = null;
        byte[][] files = [Read(path), Read(path + Copy)];
        return held == null || Array.Exists(files, IsWhole) ? files : throw held;

        byte[] Read(string file)
        {
            try { return File.Exists(file) ? File.ReadAllBytes(file) : []; }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                held = exception;
                return [];
            }
        }
    }

    private static void Write(string path, byte[] key)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        if (File.Exists(path)) File.Move(path, path + ".damaged", true);
        using var file = new FileStream(path, options);
        file.Write([.. key, .. SHA256.HashData(key)]);
        file.Flush(true);
    }

    /// <summary>Forgets the key: whoever asks next reads it from its file again.</summary>
    internal static void Forget() => path_ = "";

    private static bool Try(Action action)
    {
        try
        {
            action();
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            TWLogger.LogException(exception);
            return false;
        }
    }
}
