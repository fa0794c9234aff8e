using Duzu.Art;
using SkiaSharp;

namespace Duzu;

/// <summary>A player's picture, with the colour and sign of their pawns where they have one.</summary>
public sealed class Portrait : Component
{
    [Bound(Optional = true)] private Picture? Picture = null;
    [Bound(Optional = true)] private Shape? Ring = null;
    [Bound(Optional = true)] private Picture? Mark = null;
    [Bound(Optional = true)] private Picture? Border = null;
    private string plainBorder_ = "";
    private (string Id, int Level) frame_;

    private (string Pid, int Avatar, string Own) shown_;

    /// <param name="pid">Whose it is.</param>
    /// <param name="avatarId">The number of the picture that they have chosen; 0 for none.</param>
    /// <param name="ownPicture">The name of their own picture, where it's known already.</param>
    public void Show(string pid, int avatarId, string ownPicture = "")
    {
        // Players who haven't chosen a picture of the game's show their own.
        if (avatarId == 0 && ownPicture.Length > 0) avatarId = ChangeProfile.OwnPicture;
        Picture!.Art = ArtOf(pid, avatarId);
        // The lobby may have been there before the server told it.
        if (ownPicture.Length == 0 && avatarId == ChangeProfile.OwnPicture && pid == UserController.GetCurrentUser()?.Pid)
            ownPicture = LoginAccountController.Instance.OwnPicture;
        if (shown_ == (pid, avatarId, ownPicture)) return;
        (shown_, Picture.Image) = ((pid, avatarId, ownPicture), null);
        CountFace(pid, avatarId, Picture.Art);
        if (avatarId == ChangeProfile.OwnPicture) Log.Watch(ShowOwn(pid, ownPicture));
    }

    public void Show(LeaguePlayerInfo player) => Show(player.Pid, player.Avatar, player.CustomPicUrl ?? "");

    /// <summary>Counts that one of the game's pictures is shown.</summary>
    internal static void CountFace(string pid, int avatarId, string art) =>
        Count(avatarId > 0 ? "useravatar" : "defaultavatar", pid, avatarId, (avatarId > 0 ? "UserAvatar: " : "DefaultAvatarSprite: ") + art);

    /// <summary>Counts that the player's own picture has come, or hasn't.</summary>
    internal static void CountOwn(string pid, int avatarId, bool isThere) =>
        Count(isThere ? "fbavatar" : "try", pid, avatarId, isThere ? "FbAvatarSprite: FBAvatar Showing" : "");

    internal static void Count(string what, string pid, int avatarId, string more) =>
        TW.StatsController.CountV2("ProfilePicComponent", 1, what, $"SnUid: {pid}", $"SnAvatarId: {avatarId}", more);

    /// <summary>Shows the player's own picture as soon as it is there.</summary>
    private async Task ShowOwn(string pid, string name)
    {
        var own = name.Length > 0 ? await ProfilePictures.Get(name) : await ProfilePictures.Of(pid);
        CountOwn(pid, ChangeProfile.OwnPicture, own != null);
        if (own is { } picture && this.Exists() && shown_ == (pid, ChangeProfile.OwnPicture, name)) Picture!.Image = picture;
    }

    /// <summary>Shows the player's frame around the picture. Without one the border is as in the view.</summary>
    public void ShowFrame(string frameId, int level)
    {
        if (Border == null) return;
        if (plainBorder_.Length == 0) plainBorder_ = Border.Art;
        Border.Art = FrameOf(frameId, level) ?? plainBorder_;
        frame_ = (frameId, level);
        ItemArt.Await("frame", frameId, level, this, () => ShowFrame(frame_.Id, frame_.Level));
    }

    /// <summary>The art of a frame; null for the one that everybody has.</summary>
    public static string? FrameOf(string frameId, int level)
    {
        if (frameId is "" or "default") return null;
        var frames = ConfigurationController.Instance.FrameConfiguration;
        return Pictures.Find("frame",
            frames.GetUpgradeAssetBundleInfoForLevel(frameId, (uint)level)?.assetBundleName ?? frames.GetFrameInfo(frameId)?.AssetBundleName ?? frameId);
    }

    public void Clear() => (shown_, Picture!.Image, Picture.Art) = (default, null, "Art/avatar-empty");

    /// <summary>The art of the picture that a player has chosen. Without a choice players still differ, and each looks the same everywhere.</summary>
    public static string ArtOf(string pid, int avatarId) => "Art/avatar-" + Pictures.Looks["avatar"][NumberOf(pid, avatarId) - 1];

    /// <summary>The number of the picture, from 1, as players choose them.</summary>
    public static int NumberOf(string pid, int avatarId)
    {
        // Games on this device don't know what their player looks like.
        if (avatarId <= 0 && UserController.GetCurrentUser() is { } me && me.Pid == pid) avatarId = me.SnAvatarId;
        return (avatarId > 0 ? avatarId - 1 : pid.Sum(c => c)) % Pictures.Looks["avatar"].Length + 1;
    }

    public float Opacity { set => Picture!.Color = Picture.Color.WithAlpha((byte)(value * 255)); }

    public void SetColour(SKColor pawnColour)
    {
        var name = PawnSelectionController.ToName(pawnColour);
        if (Ring != null) Views.Set(Ring.Object, "color", name);
        if (Mark != null) Mark.Art = $"Art/seat-mark-{name}";
    }
}
