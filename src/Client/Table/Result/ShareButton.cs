using System.Collections;

namespace Duzu;

/// <summary>Tells friends how the game went. There is no share sheet on the desktop: the text waits in the clipboard.</summary>
public sealed class ShareButton : Component
{
    private const byte FlashOpacity = 38;
    private const float FlashTime = .2f;

    [Bound(Optional = true)] private Shape? CameraShot = null;
    private PlayerEndMeta? mine_;
    /// <summary>The game, which may be left while its result still shows.</summary>
    private Game? game_;

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += OnCameraPressed;
    protected override void OnDisabled() => CameraShot?.Object.SetActive(false);

    /// <param name="mine">The player's line of the result; null for somebody who only watched.</param>
    public void Open(PlayerEndMeta? mine)
    {
        (mine_, game_) = (mine, GameController.Instance.Game);
        Object.SetActive(true);
    }

    private void OnCameraPressed()
    {
        TW.StatsController.CountV2("button", 1, "game_over_share");
        SoundManager.Instance.PlaySound(SOUNDS.CAMERA_BUTTON, SOUNDPOOL.COMMON);
        StartRoutine(TakeNdShareScreenShot());
    }

    private IEnumerator TakeNdShareScreenShot()
    {
        yield return Wait.EndOfFrame;
        if (CameraShot is { } flash)
        {
            flash.Object.SetActive(true);
            flash.Color = flash.Color.WithAlpha(FlashOpacity);
            flash.Fade(0, FlashTime).OnComplete(() => flash.Object.SetActive(false)).CompleteWhenStopped();
        }
        Utils.CopyToClipboard(TextFor(game_?.RuleType ?? RuleType.NONE, game_?.GameType ?? GameType.NONE, mine_));
        Toast.Show("INVITATION_COPIED");
        // A game on this device is no news for the server.
        if (game_ is not { IsOfflineGame: true }) Log.Watch(UserController.SendWinResultShare(game_?.IsTeamGame() == true ? "2v2Result" : "Result"));
    }

    internal static string InviteLink => LinkConfigController.Instance.getLinkConfig().inviteNow1Link;

    private static string TextFor(RuleType rule, GameType table, PlayerEndMeta? mine)
    {
        var language = LanguageManager.Instance;
        return language.GetText(Match.Last.IsTournamentRoom() ? "SHARE_MATCH_TOURNAMENT" : mine is { Rank: 1 } ? "SHARE_MATCH_WON" : "SHARE_MATCH_PLAYED",
            ("RULE", language.GetText(rule == RuleType.DASH_DEATH ? "DASH" : $"{rule}")),
            ("TYPE", table == GameType.TYPE_4p ? language.GetText("FTUE_FOUR") : table.GetDescription()), ("COINS", Utils.GetLocaleNumber(mine?.Reward ?? 0)),
            ("LINK", InviteLink));
    }
}
