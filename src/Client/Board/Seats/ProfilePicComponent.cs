/*
 * Shows who sits at a seat and how that player stands. SetProfilePicture puts up a built-in avatar
 * at once; if the server names a picture, Show lays it over the avatar, from the disk or after
 * Download has fetched it. Both of those finish later, so they compare the name they began with to
 * picUrlId_ and drop a result that is no longer wanted. Frame, league badge, crown and the mark of
 * a player who left are set apart from the picture, and a layout may lack them.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>A player's picture with everything round it: frame, league, crown, and the ring that runs out with the turn.</summary>
public sealed partial class ProfilePicComponent : Component
{
    private const string profilePicturePath = "profile_pictures/";

    [Bound] private Picture DefaultAvatar = null!;
    private Picture? FbAvatar;
    private Picture? Frame_;
    private Picture? LeagueBadgeImg;
    private SceneObject? PlayerLeft;
    private SceneObject? Crown;
    private Button? PlayerProfile;

    /// <summary>
    /// Failed downloads in the life of this component; each report sends the new total.
    /// </summary>
    private int failCount;
    /// <summary>
    /// picUrlId_ is the picture wanted now, without its ending. Late loads are checked against it.
    /// </summary>
    private string snUid_ = "", picUrlId_ = "", defaultArt_ = "";

    /// <summary>The player's index in the match.</summary>
    public int index_ { get; set; } = -1;
    public string frameId_ { get; private set; } = "default";

    protected override void OnCreated()
    {
        fillImageInitialColor_ = FillImage.Color;
        // Kept before any player's art replaces it; SetProfilePicture returns to it for a seat
        // with neither an id nor an avatar number.
        defaultArt_ = DefaultAvatar.Art;
        ResetUI();
        if (PlayerProfile != null) PlayerProfile.Clicked += PlayerProfileButton;
    }

    protected override void OnEnabled() => FillTrack.SetActive(false);

    public void ResetUI()
    {
        FillTrack.SetActive(false);
        PlayerLeftOff();
        DisableCrown();
    }

    /// <summary>A built-in avatar; otherwise the picture that the server names, as soon as it is there.</summary>
    public void SetProfilePicture(string snuid, int sn_avatar_id, string picUrlId)
    {
        snUid_ = snuid;
        // The ending is taken off because path and address add it again: "bot_3.png" is kept as
        // "bot_3" and stored as "profile_pictures/bot_3.png".
        picUrlId_ = picUrlId.Replace(".png", "");
        // Hides the last player's picture; otherwise it would cover the new avatar until the load
        // is done, or for good if it fails.
        FbAvatar?.Object.SetActive(false);
        DefaultAvatar.Art = snuid.Length > 0 || sn_avatar_id > 0 ? Portrait.ArtOf(snuid, sn_avatar_id) : defaultArt_;
        // The name comes from outside: only a plain one becomes part of a path.
        if (sn_avatar_id > 0 || FbAvatar == null || !IsPlainName(picUrlId_)) return;
        var file = DownloadManager.GeneratePath(profilePicturePath + picUrlId_ + ".png");
        // Not awaited: the avatar stays in view meanwhile.
        if (File.Exists(file)) Log.Watch(Show(file));
        else Download(picUrlId_, file);
    }

    /// <summary>
    /// Takes 1 to 64 ASCII letters, digits, underscores or hyphens. "../a" fails on its dots and
    /// slash, and so does an empty name; the built-in avatar then stays.
    /// </summary>
    private static bool IsPlainName(string name) => name.Length is > 0 and <= 64 && name.All(c => char.IsAsciiLetterOrDigit(c) || c is '_' or '-');

    /// <summary>
    /// The name travels along as MetaInfo, so that the finished request can tell which picture it
    /// was for.
    /// </summary>
    private void Download(string name, string file)
    {
        var request = DownloadManager.CreateDownloadRequest();
        (request.Url, request.FileDestination, request.MetaInfo) = (ConstantsDuzu.RemoteBotPicAssetAddress + name + ".png", file, name);
        request.Priority = DownloadPriority.FIRSTGAME;
        request.OnFailure = _ => TW.StatsController.CountV2("ProfilePicComponent", ++failCount, "try", $"SnUid: {snUid_}");
        request.OnSuccess = done =>
        {
            // The seat may show somebody else by now.
            if (this.Exists() && done.MetaInfo == picUrlId_) Log.Watch(Show(file));
        };
        DownloadManager.Instance.Enqueue(request);
    }

    private async Task Show(string file)
    {
        // Taken before the await, since SetProfilePicture may change the field while the file is
        // read.
        var wanted = picUrlId_;
        try
        {
            var bytes = await File.ReadAllBytesAsync(file);
            // Checked after the wait: the component may be gone, the seat may want another
            // picture, or the bytes may not decode, for which FromEncodedData gives null. In each
            // case the avatar stays.
            if (!this.Exists() || wanted != picUrlId_ || SKImage.FromEncodedData(bytes) is not { } picture) return;
            FbAvatar!.Image = picture;
            FbAvatar.Object.SetActive(true);
        }
        catch (IOException exception) { TWLogger.Log($"ProfilePicComponent::LoadProfilePicAsync failed for {file} ({exception.Message})"); }
    }

    /// <summary>
    /// A player without an entry gets "default", which takes off the frame of whoever sat here
    /// before.
    /// </summary>
    public void SetInventoryFrameId(GamePlayer player) => SetInventoryFrameId(player.QuestAssetUsed.GetValueOrDefault("frame", "default"));

    /// <summary>
    /// An empty id changes nothing. "default" and an id without art both hide the frame and set
    /// frameId_ to "default", so where there is a frame picture frameId_ names what is seen and not
    /// what was asked for.
    /// </summary>
    public void SetInventoryFrameId(string frameId)
    {
        if (frameId.Length == 0 || Frame_ == null) return;
        var art = frameId == "default" ? null : Art.Pictures.Find("frame", frameId);
        frameId_ = art == null ? "default" : frameId;
        Frame_.Object.SetActive(art != null);
        if (art != null) Frame_.Art = art;
    }

    public void SetLeageData(GamePlayer player) => SetLeageData(player.Level, player.League);

    public void SetLeageData(int level, int league) => ShowLeague(LeagueBadgeImg, level, league);

    /// <summary>Leagues begin at level 5.</summary>
    internal static void ShowLeague(Picture? badge, int level, int league)
    {
        if (badge == null) return;
        // Level 4 in league 3 shows no badge, level 5 in league 3 does, and level 5 in league 0
        // doesn't. A league whose art isn't found hides the badge too.
        var art = level >= 5 && league > 0 ? Art.Pictures.Named(Utils.GetLeagueImageForLeague(league)) : null;
        badge.Object.SetActive(art != null);
        if (art != null) badge.Art = art;
    }

    public void PlayerLeftOn()
    {
        PlayerLeft?.SetActive(true);
        DefaultAvatar.Greyscale = true;
        LeagueBadgeImg?.Object.SetActive(false);
    }

    /// <summary>
    /// Doesn't bring back the badge that PlayerLeftOn hid; that takes a call of SetLeageData.
    /// </summary>
    public void PlayerLeftOff()
    {
        PlayerLeft?.SetActive(false);
        DefaultAvatar.Greyscale = false;
    }

    public void SetCrown()
    {
        // A crown that is already up is left alone, so a repeated call doesn't play its growth
        // again.
        if (Crown == null || Crown.ActiveSelf) return;
        Crown.SetActive(true);
        Crown.Frame.Scale = new(.3f);
        Crown.Frame.Scale(1, .35f).Ease(Ease.OutBack);
    }

    public void DisableCrown() => Crown?.SetActive(false);

    private void PlayerProfileButton()
    {
        if (!SceneController.Instance.isGameScene()) return;
        // Only the count needs a known player with a Pid; the request to view the profile goes out
        // either way.
        if (GameController.Instance.Game is { } game && game.GetPlayerByIndex(index_) is { Pid.Length: > 0 } player)
            TW.StatsController.CountV2("gamescene", 1, "profile", index_ == game.MyIndex ? "self" : "opponent", "profile_tab", player.Pid, game.RoomId);
        GameController.Instance.SendViewProfilePacket(index_);
    }
}
