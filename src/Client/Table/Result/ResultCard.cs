namespace Duzu;

/// <summary>Shows how one player fared: place, picture, name, coins.</summary>
public sealed class ResultCard : Component
{
    private const int LongestName = 16;
    private const float PortraitSize = 124, Low = 130, High = 150, LikeButton = 76, OwnLikes = 50;

    [Bound] private Picture Place = null!;
    [Bound] private SceneObject ProfilePic = null!, Head = null!;
    [Bound] private Label Name = null!;
    [Bound] private Label Note = null!;
    /// <summary>The picture of coins beside what the player has won: from there they fly to the purse.</summary>
    [Bound] public Picture CoinImg = null!;
    [Bound] private Picture WonImg = null!;
    [Bound] private Label CoinAmount = null!;
    [Bound] private CounterButton counterBtn = null!;
    [Bound] private FriendRequestButtonUI friendRequestUI = null!;

    private readonly List<string> notes_ = [];
    private string pid_ = "";
    private bool hasLeft_;

    /// <summary>Whether this is the card of the player who reads the result.</summary>
    public bool IsMine { get; private set; }

    /// <summary>Sets the card's height; what is written on it is as large as it has room.</summary>
    public void SetHeight(float height)
    {
        if (Math.Abs(Frame.Height - height) < .01f) return;
        Frame.Height = height;
        ProfilePic.Frame.Size = new(Math.Min(PortraitSize, height - 16));
        var isHigh = height >= High && IsMine;
        Name.FontSize = isHigh ? 68 : height < Low ? 42 : 48;
        Note.FontSize = isHigh ? 42 : 36;
        (CoinAmount.FontSize, CoinImg.Frame.Height) = isHigh ? (84, 99) : (60, 66);
    }

    /// <param name="result">The player's line of the result.</param>
    /// <param name="isSelf">Whether it's the card of who reads it.</param>
    /// <param name="isLocalGame">Whether the game was played on this device: nothing was at stake.</param>
    public void SetResult(PlayerEndMeta result, bool isSelf, bool isLocalGame)
    {
        hasLeft_ = result.Rank < 1;
        Place.Art = $"Art/rank-{(hasLeft_ ? 4 : Math.Min(result.Rank, 4))}";
        // Teams have theirs together.
        Place.Object.SetActive(Object.GetComponentInParent<ResultCardTwoVTwo>() == null);
        Place.Color = Place.Color.WithAlpha((byte)(hasLeft_ ? 0 : 255));
        ShowPerson(ProfilePic.GetComponent<Portrait>()!, result);
        ProfilePic.GetComponent<Button>()!.SetClickListener(() =>
        {
            if (!isLocalGame) ActionShowPlayerProfile.Create(result.UserId, result.Name, AvatarOf(result)).RunAction();
        });
        // In a game on this device the player has their own name, if there is one.
        if (isSelf && (!isLocalGame || Utils.IsGuestName(result.Name) || Utils.IsOfflineRandomName(result.Name))) Name.UpdateTokenAndRefresh("YOU_TOKEN");
        else Name.UpdateTextAndRefresh(Utils.TruncateString(result.Name, LongestName));
        (IsMine, pid_) = (isSelf, result.UserId);
        GetComponent<Looks>()?.Set("selected", isSelf);
        notes_.Clear();
        Note.Object.SetActive(hasLeft_);
        if (hasLeft_) Note.UpdateTokenAndRefresh("PLAYER_LEFT_NOTE");
        var showsCoins = !isLocalGame && !hasLeft_ && result.Reward > 0;
        CoinImg.Object.SetActive(showsCoins && isSelf);
        CoinAmount.Object.SetActive(showsCoins && isSelf);
        CoinAmount.Text = Utils.GetLocaleNumber(result.Reward);
        // What others have won stands below their name: beside it are the buttons.
        WonImg.Object.SetActive(showsCoins && !isSelf);
        if (showsCoins && !isSelf) AddNote(Utils.GetLocaleNumber(result.Reward));
        Views.Set(Note.Object, "color", isSelf ? "good" : "ink2");
        // People like one another when it's over. One's own card only tells of it.
        counterBtn.Object.SetActive(!isLocalGame && GameController.Instance.Game is { IsGameOver: true } game
            && (!isSelf || game.GetLikeCount(result.UserId) > 0));
        counterBtn.Object.SetParent(isSelf ? Head : Object, false);
        counterBtn.Object.Frame.Height = isSelf ? OwnLikes : LikeButton;
        counterBtn.Object.SiblingIndex = isSelf ? 1 : friendRequestUI.Object.SiblingIndex + 1;
        ResultScreenSocialViewController.Instance.RegisterLikeButton(result.UserId, counterBtn);
        // Who has left their seat to the computer can still be asked to be friends.
        var person = isLocalGame ? "" : GameController.Instance.Game?.GetReplaced(result.UserId) ?? result.UserId;
        friendRequestUI.InitForPid(person, FriendRequestSource.ResultScreen,
            person == result.UserId ? result.Name : GameController.Instance.Game?.GetReplacedName(person) ?? "");
    }

    /// <summary>Shows the player as they were seen at the table; cards have no room for frames.</summary>
    internal static void ShowPerson(Portrait portrait, PlayerEndMeta result)
    {
        portrait.Show(result.UserId, AvatarOf(result));
        portrait.SetColour(GameController.Instance.GetColorOfPlayer(result.Index, true));
        var player = GameController.Instance.Game?.GetPlayerByIndex(result.Index);
        portrait.ShowFrame(player?.QuestAssetUsed.GetValueOrDefault("frame") ?? "", player?.QuestAssetUsedLevel.GetValueOrDefault("frame", 1) ?? 1);
    }

    /// <summary>The number of the player's face, which not every server repeats in the result.</summary>
    public static int AvatarOf(PlayerEndMeta result) =>
        result.SnAvatarId > 0 ? result.SnAvatarId : GameController.Instance.Game?.GetPlayerById(result.UserId)?.SnAvt ?? 0;

    /// <summary>Shows the player's score, in a game that is decided by points. For a player who has left, the card says only that.</summary>
    public void SetKillScore(int score)
    {
        if (!hasLeft_) AddNote("RESULT_POINTS", score);
    }

    /// <summary>
    /// Says why the player comes before others with equal points: they had theirs earlier or, when nobody has any, their pawns had come further.
    /// </summary>
    public void TellWhyFirst(int score) => AddNote(LanguageManager.Instance.GetText(score > 0 ? "RESULT_EARLIER" : "RESULT_NEARER"));

    /// <summary>Shows the experience that the game brought.</summary>
    public void AddXp(long xp) => AddNote("RESULT_XP", xp);

    /// <summary>Shows how many coins of the stake a booster has saved.</summary>
    public void SetBoosterRecoverCoinLayer(long coins)
    {
        if (coins > 0) AddNote("RESULT_STAKE_BACK", coins);
    }

    /// <summary>Says "Not now" on the card of a player who doesn't play again.</summary>
    public static void TellRefusal(IEnumerable<ResultCard> cards, string pid) =>
        cards.FirstOrDefault(card => card.pid_ == pid)?.AddNote(LanguageManager.Instance.GetText("REMATCH_REFUSED"));

    /// <summary>Adds a note with a number, behind those that are there.</summary>
    private void AddNote(string token, long number) =>
        AddNote(LanguageManager.Instance.GetText(token, ("NUM", Utils.GetLocaleNumber(number))));

    private void AddNote(string text)
    {
        // "+30 XP" stays whole among Arabic words.
        notes_.Add(Texts.SentencesRunLeft ? $"\u2068{text}\u2069" : text);
        Note.Object.SetActive(true);
        Note.UpdateTextAndRefresh(string.Join("   ", notes_));
    }
}
