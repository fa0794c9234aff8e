namespace Duzu;

/// <summary>How one player fared: place, picture, name, coins.</summary>
public sealed class ResultCard : Component
{
    private const int LongestName = 16;
    private const float PortraitSize = 136;

    [Bound] private Picture Place = null!;
    [Bound] private SceneObject ProfilePic = null!;
    [Bound] private Label Name = null!;
    [Bound] private Label Note = null!;
    /// <summary>Where the coins of this player are.</summary>
    [Bound] public Picture CoinImg = null!;
    [Bound] private Label CoinAmount = null!;
    [Bound] private SceneObject PiggyCoinImage = null!;
    [Bound] private Label PiggyCoinAmount = null!;
    [Bound] private CounterButton counterBtn = null!;
    [Bound] private FriendRequestButtonUI friendRequestUI = null!;

    private readonly List<string> notes_ = [];

    public void SetHeight(float height)
    {
        Frame.Height = height;
        ProfilePic.Frame.Size = new(Math.Min(PortraitSize, height - 20));
    }

    /// <param name="result">The player's line of the result.</param>
    /// <param name="isSelf">The card of who reads it.</param>
    /// <param name="isLocalGame">Played on this device: nothing was at stake.</param>
    public void SetResult(PlayerEndMeta result, bool isSelf, bool isLocalGame)
    {
        var hasLeft = result.Rank < 1;
        Place.Art = $"Art/rank-{(hasLeft ? 4 : Math.Min(result.Rank, 4))}";
        Place.Color = Place.Color.WithAlpha((byte)(hasLeft ? 0 : 255));
        var portrait = ProfilePic.GetComponent<Portrait>()!;
        portrait.Show(result.UserId, AvatarOf(result));
        portrait.SetColour(GameController.Instance.GetColorOfPlayer(result.Index, true));
        ProfilePic.GetComponent<Button>()!.SetClickListener(() =>
        {
            if (!isLocalGame) ActionShowPlayerProfile.Create(result.UserId, result.Name, AvatarOf(result)).RunAction();
        });
        // On the device the player has the own name, if there is one.
        if (isSelf && (!isLocalGame || Utils.IsGuestName(result.Name) || Utils.IsOfflineRandomName(result.Name))) Name.UpdateTokenAndRefresh("YOU_TOKEN");
        else Name.UpdateTextAndRefresh(Utils.TruncateString(result.Name, LongestName));
        GetComponent<Looks>()?.Set("selected", isSelf);
        notes_.Clear();
        Note.Object.SetActive(hasLeft);
        if (hasLeft) Note.UpdateTokenAndRefresh("PLAYER_LEFT_NOTE");
        var showsCoins = !isLocalGame && !hasLeft && result.Reward > 0;
        CoinImg.Object.SetActive(showsCoins);
        CoinAmount.Object.SetActive(showsCoins);
        CoinAmount.Text = Utils.GetLocaleNumber(result.Reward);
        HidePiggy();
        // People like one another when it's over. One's own card only tells of it.
        counterBtn.Object.SetActive(!isLocalGame && GameController.Instance.Game is { IsGameOver: true } game
            && (!isSelf || game.GetLikeCount(result.UserId) > 0));
        ResultScreenSocialViewController.Instance.RegisterLikeButton(result.UserId, counterBtn);
        // Who has left to the computer can still be asked.
        var person = isLocalGame ? "" : GameController.Instance.Game?.GetReplaced(result.UserId) ?? result.UserId;
        friendRequestUI.InitForPid(person, FriendRequestSource.ResultScreen,
            person == result.UserId ? result.Name : ProfileServiceController.Instance.Get(person).GetValueOrDefault(person)?.name ?? "");
    }

    /// <summary>What the player's piggy bank got of the game.</summary>
    public void SetPiggyAmount(long coins)
    {
        PiggyCoinImage.SetActive(coins > 0);
        PiggyCoinAmount.Object.SetActive(coins > 0);
        PiggyCoinAmount.Text = Utils.GetLocaleNumber(coins);
    }

    public void HidePiggy() => SetPiggyAmount(0);

    /// <summary>Not every server repeats it in the result.</summary>
    public static int AvatarOf(PlayerEndMeta result) =>
        result.SnAvatarId > 0 ? result.SnAvatarId : GameController.Instance.Game?.GetPlayerById(result.UserId)?.SnAvt ?? 0;

    /// <summary>The score of a game that is decided by points.</summary>
    public void SetKillScore(int score) => AddNote("RESULT_POINTS", score);

    /// <summary>What the game brought.</summary>
    public void AddXp(long xp) => AddNote("RESULT_XP", xp);

    /// <summary>What a booster has saved of the stake.</summary>
    public void SetBoosterRecoverCoinLayer(long coins)
    {
        if (coins > 0) AddNote("RESULT_STAKE_BACK", coins);
    }

    /// <summary>One behind the other.</summary>
    private void AddNote(string token, long number)
    {
        notes_.Add(LanguageManager.Instance.GetText(token, new Dictionary<string, string> { ["NUM"] = Utils.GetLocaleNumber(number) }));
        Note.Object.SetActive(true);
        Note.UpdateTextAndRefresh(string.Join("   ", notes_));
    }
}
