/*
 * Lets people on one device choose how many play and what they are called, then starts a local
 * game. OnCreated wires the toggles and fields and fills in the saved names; OnPopupEnable
 * restores the saved number. Each choice goes through Choose, which stores it and has ShowPlayers
 * redraw the seats. StartButton turns the fields into names, joins a local room and saves the
 * names, while WaitForTable watches for a join that leads nowhere. Fields, icons and seats share
 * one order, so index i is the same player in each.
 */
using System.Collections;

namespace Duzu;

/// <summary>Starts a game for two to four people who pass this device round. Their number and names are there again the next time.</summary>
public sealed class OfflineStartPopupV2 : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>
    /// Holds "2p", "3p" or "4p", written by Choose and read by OnPopupEnable.
    /// </summary>
    private const string PlayersKey = "tw:t:offline_playerType";
    private const int FewestPlayers = 2;
    private const float EmptySeat = .4f;

    /// <summary>The colours for two, three and four people: two sit opposite each other, and the others come between them.</summary>
    private static readonly string[][] Colors = [["red", "yellow"], ["red", "yellow", "blue"], ["red", "green", "yellow", "blue"]];

    [Bound] private Toggle button2P = null!, button3P = null!, button4P = null!;
    [Bound] private TextField input1P = null!, input2P = null!, input3P = null!, input4P = null!;
    [Bound] private Picture Icon1P = null!, Icon2P = null!, Icon3P = null!, Icon4P = null!;
    /// <summary>The pencils beside the names of players who don't always play.</summary>
    [Bound] private SceneObject editImagePlayer3 = null!, editImagePlayer4 = null!;
    /// <summary>
    /// One for each name field and in the same order; ShowPlayers indexes both with the same i.
    /// </summary>
    [Bound] private CanvasGroup[] Seats = null!;
    [Bound] private Button StrtButton = null!;
    private TextField[] nameFields = [];
    private int noOfPlayers_ = FewestPlayers;

    protected override void OnCreated()
    {
        Prepare(button2P, 2, Player2Button);
        Prepare(button3P, 3, Player3Button);
        Prepare(button4P, 4, Player4Button);
        // This order gives the "Player 1" to "Player 4" numbers, the way from field to field, and
        // the places in the saved list.
        nameFields = [input1P, input2P, input3P, input4P];
        for (var i = 0; i < nameFields.Length; i++)
        {
            var field = nameFields[i];
            field.Placeholder!.UpdateTokenAndRefresh("PLAYER_NUMBER_TOKEN", Number(i + 1));
            // Nobody has to delete "Player 1" to write their own name.
            field.Focused += isFocused => { if (isFocused && field.Text == field.Placeholder!.Text) field.SetSilently(""); };
            // Submitting a name moves on to the next field. The last field has no next one and
            // gets no such handler.
            if (i > 0) nameFields[i - 1].Submitted += _ => field.Focus();
        }
        // Pairs stop at the shorter list, so with nothing saved the fields stay as they are.
        foreach (var (field, name) in nameFields.Zip(DuzuCache.GetOfflineClassicNamesList() ?? [])) field.SetSilently(name);
    }

    private static void Prepare(Toggle button, int players, Action choose)
    {
        button.Label!.UpdateTokenAndRefresh("PLAYER_TOKEN_NEW", Number(players));
        // Only the toggle that goes on makes a choice. Reacting to the one that goes off would
        // choose the number being left.
        button.Changed += isOn => { if (isOn) choose(); };
    }

    protected override void OnStarted()
    {
        PopupComponent.AddBackDelegate(onBack);
        PopupComponent.AddCloseListener(OnCloseClicked);
    }

    private static void OnCloseClicked() => TW.StatsController.CountV2("popup", 0, "lobby_play_settings", "hide", "local");

    private static void onBack() => TW.StatsController.CountV2("button", 0, "lobby_play_settings", "local", "back");

    private static Dictionary<string, string> Number(int number) => new() { ["NUM"] = $"{number}" };

    public void OnPopupEnable()
    {
        switch (DuzuCacheReaderWriter.Instance.GetStringFromCache(PlayersKey))
        {
            case "3p": Player3Button(); break;
            case "4p": Player4Button(); break;
            // Covers "2p" as well as the first time, when nothing has been saved.
            default: Player2Button(); break;
        }
        TW.StatsController.CountV2("popup", 0, "lobby_play_settings", "show", "local");
    }

    /// <summary>
    /// A popup that is closed during a join must not come back with its button still spinning.
    /// </summary>
    public void OnPopupDisable() => Utils.HideSpinner(StrtButton.Object);

    private void Player2Button() => Choose(2);
    private void Player3Button() => Choose(3);
    private void Player4Button() => Choose(4);

    private void Choose(int players)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 2, "lobby_play_settings", "local", "player_selection", $"{players}p");
        // The text has to match the cases in OnPopupEnable, or the choice would be lost and two
        // players shown.
        DuzuCacheReaderWriter.Instance.SaveStringToCache(PlayersKey, $"{players}p");
        ShowPlayers(players);
    }

    private void ShowPlayers(int players)
    {
        noOfPlayers_ = players;
        // Set silently, because a Changed event would call Choose again from within its own work.
        button2P.SetSilently(players == 2);
        button3P.SetSilently(players == 3);
        button4P.SetSilently(players == 4);
        editImagePlayer3.SetActive(players >= 3);
        editImagePlayer4.SetActive(players >= 4);
        Picture[] icons = [Icon1P, Icon2P, Icon3P, Icon4P];
        // Goes over all four seats, so that going from four players to two also dims and locks the
        // last two. Their names stay in the fields.
        for (var i = 0; i < nameFields.Length; i++)
        {
            var plays = i < players;
            nameFields[i].Interactable = plays;
            // The rows of Colors start at two players. For three, the third seat takes
            // Colors[1][2], "blue". A seat out of play must not look there, as its index lies
            // beyond the row.
            icons[i].Art = plays ? $"Art/pawn-{Colors[players - FewestPlayers][i]}" : "Art/pawn-home";
            Seats[i].Opacity = plays ? 1 : EmptySeat;
        }
    }

    private void StartButton()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "play_start", "local", $"{noOfPlayers_}");
        Utils.ShowSpinner(StrtButton.Object);
        // A blank field takes its placeholder as the name. The list has four names whatever the
        // number of players, which is passed separately.
        var namesList = nameFields.Select(field => field.Text.Trim() is { Length: > 0 } name ? name : field.Placeholder!.Text).ToList();
        var rule = GameTypeController.Instance.GameTypeIsDuzu() ? RuleType.CLASSIC : RuleType.PARCHEESI;
        GameController.Instance.TryLocalRoomJoin(rule, GameType.TYPE_1v1, noOfPlayers_, 0,
            PawnSelectionController.ToColor(PawnSelectionController.RED), namesList);
        // Started after the join was asked for; before that, the wait could end at once because no
        // join was running yet.
        StartRoutine(WaitForTable());
        // "Player 4" is said anew in the language of the next time.
        DuzuCache.SaveOfflineClassicNamesList([.. nameFields.Select(field => field.Text == field.Placeholder!.Text ? "" : field.Text.Trim())]);
    }

    /// <summary>Frees the button when the search for a table ends without a game: a player who was asked first may have declined.</summary>
    private IEnumerator WaitForTable()
    {
        yield return Wait.Until(() => !GameController.Instance.IsJoiningRoom());
        // With a game at hand the spinner stays; OnPopupDisable removes it when the popup goes.
        if (GameController.Instance.Game == null) Utils.HideSpinner(StrtButton.Object);
    }
}
