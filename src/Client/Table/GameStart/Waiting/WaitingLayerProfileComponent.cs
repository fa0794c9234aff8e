using Duzu.Art;

namespace Duzu;

/// <summary>A place at a table that fills: faces go by until somebody has been found.</summary>
public sealed class WaitingLayerProfileComponent : Component
{
    private const float SearchStep = .12f, SearchOpacity = .45f;

    /// <summary>Whether strangers are being looked for; friends are just awaited.</summary>
    public bool Searches = true;
    /// <summary>The number of letters that fit; longer names are cut.</summary>
    public int LongestName = 8;
    [Bound] private Portrait ProfilePicObj = null!;
    [Bound] private Label Name = null!;
    [Bound(Optional = true)] private SceneObject? Coinlayer = null;
    [Bound(Optional = true)] private Label? CoinAmount = null;
    [Bound(Optional = true)] private Picture? Flag = null;
    [Bound(Optional = true)] private Picture? LeagueBadge = null;
    private int face_;
    private string pid_ = "";

    /// <summary>Shows who sits there, or the search for somebody.</summary>
    /// <param name="game">The match, if there is one yet.</param>
    /// <param name="seat">The seat as the player sees the board: their own is 0.</param>
    public void Show(Game? game, int seat)
    {
        var games = GameController.Instance;
        if (game?.SeatedPlayers.FirstOrDefault(player => games.getModifiedComponentIndex(player.Index) == seat) is { } found)
        {
            SetPlayerInfo(found);
            return;
        }
        ProfilePicObj.SetColour(games.GetColorOfPlayer(seat, false));
        // Everybody who is looked for begins with another face.
        face_ = Math.Max(face_, seat * 3);
        Reset();
    }

    /// <summary>Empties the place: the search goes on.</summary>
    public void Reset()
    {
        pid_ = "";
        Name.Text = "";
        Coinlayer?.SetActive(false);
        Flag?.Object.SetActive(false);
        LeagueBadge?.Object.SetActive(false);
        if (!Searches) ProfilePicObj.Clear();
        else if (IsRunning && !IsScheduled(nameof(ShowNextFace))) Schedule(ShowNextFace, 0, SearchStep);
    }

    protected override void OnEnabled()
    {
        if (pid_.Length == 0) Reset();
    }

    protected override void OnDisabled() => StopSearch();
    public void StopSearch() => CancelAll();

    private void ShowNextFace()
    {
        ProfilePicObj.Show("", ++face_);
        ProfilePicObj.Opacity = SearchOpacity;
    }

    public void SetPlayerInfo(GamePlayer player)
    {
        // The same player may have another colour, and another bet, at the next table.
        ProfilePicObj.SetColour(GameController.Instance.GetColorOfPlayer(player.Index, true));
        if (CoinAmount != null) CoinAmount.Text = Utils.GetLocaleNumber(GameController.Instance.GetBetAmount());
        if (pid_ == player.Pid) return;
        pid_ = player.Pid;
        StopSearch();
        ProfilePicObj.Opacity = 1;
        ProfilePicObj.Show(player.Pid, player.SnAvt);
        if (player.Index == GameController.Instance.MyIndex) Name.UpdateTokenAndRefresh("YOU_TOKEN");
        else Name.UpdateTextAndRefresh(Utils.TruncateString(player.Name, LongestName, ".."));
        Coinlayer?.SetActive(true);
        if (Flag != null && player.CountryCode.Length > 0 && Pictures.Find("flag", player.CountryCode) is { } flag
            && !flag.EndsWith("world", StringComparison.Ordinal))
        {
            Flag.Art = flag;
            Flag.Object.SetActive(true);
        }
        ProfilePicComponent.SetLeagueBadge(LeagueBadge, player.Level, player.League);
        Utils.PunchScale(ProfilePicObj.Object);
    }
}
