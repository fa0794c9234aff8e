using Duzu.Art;
using SkiaSharp;

namespace Duzu;

/// <summary>The pictures of rewards that ship with the game, drawn on first use.</summary>
public static class RewardSprites
{
    // Twice the art's own size stays sharp on most screens.
    private const float Sharpness = 2;

    /// <summary>In the order of <see cref="Utils.GlobalRewardType"/>.</summary>
    public static IReadOnlyList<SKImage?> All => field ??= [.. Enumerable.Range(0, Pictures.Rewards.Count).Select(i => Draw(Pictures.Reward(i)))];

    public static SKImage? CardPack => field ??= Draw(Pictures.Find("reward", REWARD_TYPE.ALBUM_CARD));

    private static SKImage? Draw(string? path)
    {
        if (path == null) return null;
        var size = Engine.Art.Size(path);
        return Engine.Art.Image(path, (int)(size.Width * Sharpness), (int)(size.Height * Sharpness));
    }
}
