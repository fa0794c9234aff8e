/*
 * Shows who sits at a seat and what state they're in. OnCreated keeps the ring's colour and the
 * starting face for later use, then ResetUI clears the ring, the grey and the crown.
 * SetProfilePicture shows a face at once and may start a download that replaces it, while SnUid
 * tells a late download whether it still belongs here. Frame, league and crown are set by calls of
 * their own, in no fixed order. A click on the picture asks the server for the profile of index_.
 */
namespace Duzu;

/// <summary>A player's picture with everything round it: frame, league, crown, and the ring that runs out with the turn.</summary>
public sealed partial class ProfilePicComponent : Component
{
    [Bound] private Picture DefaultAvatar = null!;
    /// <summary>
    /// The nullable parts may be absent from a view, so check them before use; a missing one just
    /// isn't shown.
    /// </summary>
    private Picture? FbAvatar;
    private Picture? Frame_;
    private SceneObject? frameAnimationContainer;
    private Picture? LeagueBadgeImg;
    private SceneObject? PlayerLeft;
    private SceneObject? Crown;
    private Button? PlayerProfile;

    private string SnUid = "", DefaultAvatarSprite = "";
    private int level, avatarId_ = -1;

    /// <summary>The player's index in the match.</summary>
    public int index_ { get; set; } = -1;
    public string frameId_ { get; private set; } = "default";

    protected override void OnCreated()
    {
        // Read before a turn can tint the ring: ShowTimer goes back to this colour at each start.
        fillImageInitialColor_ = FillImage.Color;
        DefaultAvatarSprite = DefaultAvatar.Art;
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

    /// <summary>Shows one of the game's faces. The player's own picture, if they have one, takes its place as soon as it has been loaded.</summary>
    public void SetProfilePicture(string snuid, int sn_avatar_id, string picUrlId)
    {
        Portrait.Count("return", "", avatarId_, "snuid param: " + snuid);
        (SnUid, avatarId_) = (snuid, sn_avatar_id);
        // Hides the last player's own picture, which would otherwise cover the new face until a
        // download ends.
        FbAvatar?.Object.SetActive(false);
        // With neither an id nor a positive avatar number, the face falls back to the one the view
        // was created with.
        DefaultAvatar.Art = snuid.Length > 0 || sn_avatar_id > 0 ? Portrait.ArtOf(snuid, sn_avatar_id) : DefaultAvatarSprite;
        Portrait.CountFace(snuid, sn_avatar_id, DefaultAvatar.Art);
        // Avatar 0 loads a picture only if there's a picUrlId. OwnPicture loads one even without
        // it, and is then looked up by snuid.
        if (FbAvatar != null && (sn_avatar_id == ChangeProfile.OwnPicture || sn_avatar_id == 0 && picUrlId.Length > 0))
            Log.Watch(FetchProfilePicture(snuid, picUrlId));
    }

    private async Task FetchProfilePicture(string snuid, string picUrlId)
    {
        var picture = picUrlId.Length > 0 ? await ProfilePictures.Get(picUrlId) : await ProfilePictures.Of(snuid);
        Portrait.CountOwn(snuid, avatarId_, picture != null);
        // The seat may show somebody else by now.
        if (picture == null || !this.Exists() || SnUid != snuid) return;
        // FbAvatar can't be null here, as SetProfilePicture checks it before it starts the
        // download.
        FbAvatar!.Image = picture;
        FbAvatar.Object.SetActive(true);
    }

    public void SetInventoryFrameId(GamePlayer player) =>
        SetInventoryFrameId(player.QuestAssetUsed.GetValueOrDefault("frame", "default"), player.QuestAssetUsedLevel.GetValueOrDefault("frame", 1));

    public void SetInventoryFrameId(string frameId, int level = 1)
    {
        // An empty id leaves the present frame as it is, rather than going back to the default.
        if (frameId.Length == 0 || Frame_ == null) return;
        var art = Portrait.FrameOf(frameId, level);
        (frameId_, this.level) = (art == null ? "default" : frameId, level);
        // The callback reads the fields when it's called, so it applies the frame that is set by
        // then and not the one asked for now.
        ItemArt.Await("frame", frameId_, level, this, () => SetInventoryFrameId(frameId_, this.level));
        // Old animations go first, or a second moving frame would be laid over the first.
        clearFrameAnimations();
        // Some frames move: "Skins/frame-wings" takes the place of the picture.
        var moving = art == null || frameAnimationContainer == null ? "" : "Skins/" + art[(art.LastIndexOf('/') + 1)..];
        var isMoving = moving.Length > 0 && Views.Exists(moving);
        if (isMoving) Views.Create<Animator>(moving, frameAnimationContainer!).Play("Move");
        // The still picture is hidden when there's no art or when a moving view stands in for it.
        // Art ending in "/frame-wings" gives "Skins/frame-wings", and without such a view the
        // picture stays.
        Frame_.Object.SetActive(art != null && !isMoving);
        if (art != null) Frame_.Art = art;
    }

    private void clearFrameAnimations()
    {
        // Goes through a copy, because destroying a child can change the list being walked.
        foreach (var old in frameAnimationContainer?.Children.ToArray() ?? []) old.Destroy();
    }

    public void SetLeageData(GamePlayer player) => SetLeageData(player.Level, player.League);

    public void SetLeageData(int level, int league) => SetLeagueBadge(LeagueBadgeImg, level, league);

    /// <summary>Shows the player's league, from level 5 on.</summary>
    internal static void SetLeagueBadge(Picture? badge, int level, int league)
    {
        if (badge == null) return;
        // Level 4 hides the badge in any league, and so does league 0 at level 5 or above.
        var art = level >= 5 ? GetLeagueBadgeSprite(league) : null;
        badge.Object.SetActive(art != null);
        if (art != null) badge.Art = art;
    }

    private static string? GetLeagueBadgeSprite(int league) => league > 0 ? Art.Pictures.Named(Utils.GetLeagueImageForLeague(league)) : null;
    private void DisableBadge() => LeagueBadgeImg?.Object.SetActive(false);

    public void PlayerLeftOn()
    {
        PlayerLeft?.SetActive(true);
        SetGrey(true);
        DisableBadge();
    }

    /// <summary>
    /// Doesn't bring back the league badge that PlayerLeftOn hid; SetLeageData has to be called for
    /// that.
    /// </summary>
    public void PlayerLeftOff()
    {
        PlayerLeft?.SetActive(false);
        SetGrey(false);
    }

    private void SetGrey(bool isGrey)
    {
        DefaultAvatar.Greyscale = isGrey;
        if (FbAvatar != null) FbAvatar.Greyscale = isGrey;
    }

    public void SetCrown()
    {
        // A crown that's already on isn't popped up again.
        if (Crown == null || Crown.ActiveSelf) return;
        Crown.SetActive(true);
        Crown.Frame.Scale = new(.3f);
        Crown.Frame.Scale(1, .35f).Ease(Ease.OutBack);
    }

    public void DisableCrown() => Crown?.SetActive(false);

    private void PlayerProfileButton()
    {
        if (!SceneController.Instance.isGameScene()) return;
        if (GameController.Instance.Game is { } game && game.GetPlayerByIndex(index_) is { Pid.Length: > 0 } player)
            TW.StatsController.CountV2("gamescene", 1, "profile", index_ == game.MyIndex ? "self" : "opponent", "profile_tab", player.Pid, game.RoomId);
        // Sent even when the click wasn't counted, which needs a game and a player with a Pid.
        GameController.Instance.SendViewProfilePacket(index_);
    }
}
