using SkiaSharp;

namespace Vantor;

/// <summary>How one reward is shown.</summary>
public sealed class RewardAssetData
{
    public string RewardId = "";
    public SKImage? RewardSprite;
    public string LocalizationToken = "";
    /// <summary>"coins", "dice" and so on.</summary>
    public string RewardType = "";
    public string Quantity = "";
    public bool isRent;
    /// <summary>Milliseconds; -1 for what isn't rented.</summary>
    public int rentExpiry = -1;
    public string URL = "";
    public int nameOption;
    public Action? PreviewCallback;
    public bool IsOwned;

    public bool IsEmpty() => RewardSprite == null || string.IsNullOrEmpty(LocalizationToken) || string.IsNullOrEmpty(RewardType) || string.IsNullOrEmpty(Quantity);
}
