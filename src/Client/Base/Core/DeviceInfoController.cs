using System.Globalization;
using System.Runtime.InteropServices;

namespace Duzu;

/// <summary>What servers are told about this device and about how the player came.</summary>
public sealed class DeviceInfoController : AbstractController<DeviceInfoController>
{
    protected override bool BelongsToDevice => true;
    private const string NoSource = "others";
    /// <summary>Megabytes of memory from which a device counts as a fast one.</summary>
    private const int MemoryOfHighEnd = 3500;

    private string dauFrom_ = "";
    private string dauType_ = "";

    // Only phones have an advertising id, a serial number and a tracking consent.
    public string GetUuid() => "";
    public string GetSerialNo() => "";
    public string GetAttStatus() => "n/a";
    public string GetNetworkType() => Network.Reachability switch
    {
        Reachability.ReachableViaLocalAreaNetwork => "wifi",
        Reachability.ReachableViaCarrierDataNetwork => "data",
        _ => "unknown",
    };
    public string GetPaymentCurrency() => "INR";
    public string GetUserCountry() => "INR:";

    public bool isHighEndDevice() => Application.MemorySize > MemoryOfHighEnd;

    public string GetDeviceStats()
    {
        var locale = Utils.GetDeviceLocale();
        var pixels = Application.ScreenPixels;
        return string.Create(CultureInfo.InvariantCulture,
            $"duid|{DuzuCache.Duid},model|{RuntimeInformation.OSArchitecture},os|{RuntimeInformation.OSDescription},"
            + $"lang|{locale.Split('-', '_')[0]},locale|{locale},"
                + $"appver|{DuzuCache.ClientVersion},screensize|{(int)pixels.X} x {(int)pixels.Y} @ {Application.RefreshRate:0}Hz,phoneNumber|,");
    }

    /// <summary>Notes which notification or link brought the player. The first one counts.</summary>
    public void SetDauSource(string from, string type)
    {
        if (dauFrom_ is "" or NoSource) (dauFrom_, dauType_) = (from, type);
    }

    public string GetDauSource()
    {
        if (dauFrom_ == "") (dauFrom_, dauType_) = (NoSource, "0");
        var type = int.TryParse(dauType_, NumberStyles.Integer, CultureInfo.InvariantCulture, out _) ? dauType_ : "0";
        return $"dau,{type},{dauFrom_},,,,,1575529452";
    }
}
