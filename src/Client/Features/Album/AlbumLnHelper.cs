using Vantor;

namespace Duzu;

/// <summary>What players who are away are told of their album.</summary>
public sealed class AlbumLnHelper(AlbumController album) : LnHelper(album, "album")
{
    private const int Variants = 3;

    /// <summary>Reminds the player how few pages are missing, once two are complete.</summary>
    protected override EventLNPayload? BuildEventUpdateReminderPayload(EventLocalNotificationRule rule)
    {
        var (left, done) = (album.getAlbumData().getNotCompletedSetCount(), album.getAlbumData().getCompletedSetCount());
        var variant = Random.Shared.Next(1, Variants + 1);
        return left < 1 || done < 2
            ? null
            : new(TWLanguageManager.Instance.KnownOr($"VTR_MAC_LN_EVENT_UPDATE_TITLE_{variant}", album.albumAssetData.EventNameToken),
                $"VTR_MAC_LN_EVENT_UPDATE_DESC_{variant}", new() { ["X"] = $"{left}" });
    }

    protected override EventLNPayload BuildEndReminderPayload(EventLocalNotificationRule rule, long hoursLeft) =>
        new("TIME_RUNNING_TOKEN", "VTR_MAC_LN_EVENT_END_DESC", new()
        {
            ["Album"] = album.albumAssetData.GetLocalizedEventNameToken(), ["X"] = $"{Math.Max(1, hoursLeft)}",
        });
}
