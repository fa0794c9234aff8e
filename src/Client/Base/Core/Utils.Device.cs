using System.Security.Cryptography;
using System.Text;

namespace Duzu;

public static partial class Utils
{
    public static string GetInstallOs() => "gplay";
    public static int GetDeviceType() => 1;

    private const string OfflineName = "offline_";
    public static string GenerateOfflineRandomName() => $"{OfflineName}{SecondsNow()}";
    /// <summary>Whether a name is a stand-in such as "offline_1767225600", made up for a player without a name.</summary>
    public static bool IsOfflineRandomName(string name) => name.StartsWith(OfflineName, StringComparison.Ordinal);

    /// <summary>An id for a player without a server, the same on every call on one device.</summary>
    public static string GenerateOfflinePid() => string.Concat(SHA256.HashData(Encoding.UTF8.GetBytes(DuzuCache.Duid)));

    public static bool IsGuestName(string name) => name.StartsWith(PlayerNames.Guest, StringComparison.OrdinalIgnoreCase);
    public static string ProcessUserName(string name) => name.Trim();

    public static bool ValidateUserName(string name, bool processName = false)
    {
        if (processName) name = ProcessUserName(name);
        return !string.IsNullOrWhiteSpace(name) && !IsGuestName(name);
    }

    /// <param name="min">The least.</param>
    /// <param name="max">One more than the most.</param>
    public static int GetRandomNumber(int min, int max) => Random.Shared.Next(min, max);

    /// <summary>Whether to count something that is counted only in a share of all cases.</summary>
    public static bool ShouldSample(float samplingRate) => samplingRate <= 1 && Random.Shared.NextSingle() < samplingRate;

    /// <summary>The country by the machine's settings; "ROW" when it doesn't say.</summary>
    public static string GetDeviceCountryCode() => Application.Locale.Split('-') is [_, { Length: 2 } country] ? country.ToUpperInvariant() : "ROW";
    public static string GetDeviceLocale() => Application.Locale is { Length: > 0 } locale ? locale : "en_NA";
    public static string GetDeviceCountrySpecificBgAudioName() =>
        ConstantsDuzu.ME_REGION_COUNTRIES.Contains(GetDeviceCountryCode()) ? SOUNDS.BACKGROUND_ME : SOUNDS.BACKGROUND;

    // Desktops don't shake.
    public static void VibrateDevice() { }
    public static void VibrateDeviceForMiliseconds(long miliseconds) { }

    public static void CopyToClipboard(string? text) => Application.Clipboard = text ?? "";

    public static bool IsDiskfullException(Exception exception) =>
        exception.HResult is unchecked((int)0x80070027) or unchecked((int)0x80070070)
        || exception is IOException && (exception.Message.Contains("disk full", StringComparison.OrdinalIgnoreCase)
            || exception.Message.Contains("no space left on device", StringComparison.OrdinalIgnoreCase));
}

/// <summary>Opens links in the browser, the store or the mail program.</summary>
public static class OpenURLWithOptions
{
    public static void Open(string url)
    {
        if (!Application.OpenLink(url)) TWLogger.Log($"The link was not opened: {url}");
    }
}
