using System.Globalization;

namespace Duzu.Tests;

/// <summary>
/// Random evenings at the tables: a player who plays and presses anything, companions who answer by themselves, a line that is cut, held up and slow, and a
/// back end that is started anew. Each seed is a story, and plays the same each time; <see cref="CheckRules"/> says what must hold in the end.
/// </summary>
public sealed partial class StoryTests : SlowTable
{
    /// <summary>The buttons that lead on at a table, after a game and in questions about them.</summary>
    private static readonly HashSet<string> ways_ =
    [
        "LobbyBtn", "NextBtn", "RematchBtn", "SpectateBtn", "acceptButton", "declineButton", "StartButton", "PrimaryButton", "SecondaryButton", "ContinueButton",
        "LobbyButton", "NextButton", "LeaveButton",
    ];

    private enum Deed { Play, PlayToEnd, Press, Leave, Cut, Hold, Slow, RestartBackend }

    /// <param name="Pause">Seconds before it, in which the player plays on.</param>
    /// <param name="Number">Says how, how long, or which.</param>
    private sealed record Step(Deed Deed, double Pause, int Number);

    private readonly List<string> told_ = [];
    private readonly List<Companion> companions_ = [];
    private RuleType rule_;
    private TableChoice table_;

    private enum TableChoice { Two, Four, FriendsGuest, FriendsHost, TeamsGuest, TeamsHost, WithFriend }

    /// <summary>The first story and the last one. DUZU_STORIES names others: 1-1000, or 7, of which it tells more.</summary>
    private static int[] Asked => [.. (Environment.GetEnvironmentVariable("DUZU_STORIES") ?? "1-12").Split('-')
        .Select(number => int.Parse(number, CultureInfo.InvariantCulture))];
    public static TheoryData<int> Seeds => [.. Enumerable.Range(Asked[0], Asked[^1] - Asked[0] + 1)];
    private static bool IsOneStory => Asked[0] == Asked[^1];

    [Theory, MemberData(nameof(Seeds))]
    public void An_evening_breaks_no_rule(int seed)
    {
        var left = (Environment.GetEnvironmentVariable("SKIP") ?? "").Split(',').ToHashSet();
        try
        {
            Begin(seed);
            var steps = Imagine(new(seed)).ToArray();
            for (var i = 0; i < steps.Length; i++)
                if (!left.Contains($"{i + 1}")) Do(steps[i], i + 1);
            CheckRules();
        }
        catch (Exception failure)
        {
            var place = failure is Xunit.Sdk.XunitException ? "" : failure.StackTrace;
            Assert.Fail($"Story {seed}: {failure.Message}\n{string.Join('\n', told_)}\n{place}\n{(IsOneStory ? SumUpLog() : "")}");
        }
    }

    /// <summary>Most that can go wrong does so around the beginning and the end of a game, where things follow each other quickly.</summary>
    private static IEnumerable<Step> Imagine(Random dice)
    {
        Deed[] deeds = [Deed.Press, Deed.Press, Deed.Press, Deed.Press, Deed.Press, Deed.Press, Deed.Cut, Deed.Cut, Deed.Cut, Deed.Leave, Deed.Hold, Deed.Slow];
        Step Next(Deed deed) => new(deed, Math.Round(dice.Next(8) switch { < 5 => dice.NextDouble(), < 7 => 6 * dice.NextDouble(), _ => 25 * dice.NextDouble() }, 2),
            dice.Next(1000));
        for (var games = dice.Next(1, 4); games > 0; games--)
        {
            for (var count = dice.Next(4); count > 0; count--) yield return Next(deeds[dice.Next(deeds.Length)]);
            yield return Next(dice.Next(4) == 0 ? Deed.Play : Deed.PlayToEnd);
            for (var count = dice.Next(1, 6); count > 0; count--) yield return Next(dice.Next(40) == 0 ? Deed.RestartBackend : deeds[dice.Next(deeds.Length)]);
        }
    }

    private void Tell(string what) => told_.Add($"{Clock.RealTime - began_,8:0.00} {what}");

    private void Begin(int seed)
    {
        seed_ = seed * 1000;
        var dice = new Random(-seed);
        rule_ = dice.Next(5) switch { < 3 => RuleType.RUSH, 3 => RuleType.BOLT, _ => RuleType.CLASSIC };
        table_ = (TableChoice)dice.Next(7);
        Shorten();
        wire.Delay = 50;
        wire.Retell = Hear;
        Answer();
        Follow();
        for (var i = dice.Next(1, 4); i > 0; i--)
        {
            var pid = backend.Players.Create("IN", 0).Player.Pid;
            companions_.Add(new(wire, pid, Service<Receipts>().Issue(pid), 10 * seed + i, Tell));
        }
        Tell($"the player is {Player.Pid}");
        // The login takes longer on a busy machine.
        Pass(() => Clock.RealTime >= 60);
        began_ = Clock.RealTime;
        Sit(dice.Next(1000));
    }

    private void Do(Step step, int number)
    {
        PlayFor(step.Pause);
        var before = told_.Count;
        switch (step.Deed)
        {
            case Deed.Play:
                Tell($"plays for {step.Number % 40} s");
                PlayFor(step.Number % 40);
                break;
            case Deed.PlayToEnd:
                Tell("plays to the end");
                var idle = 0.0;
                PlayFor(900, () =>
                {
                    if (Match.IsActive() && !wire.IsCut) idle = Clock.RealTime;
                    else if (idle == 0) idle = Clock.RealTime + 20;
                    return Clock.RealTime > idle;
                });
                PlayFor(step.Number % 8);
                break;
            case Deed.Press: Press(step.Number); break;
            case Deed.Leave: Leave(); break;
            case Deed.Cut:
                Tell($"the line is cut for {CutFor(step.Number)} s");
                break;
            case Deed.Hold:
                Tell($"the line is held up for {step.Number % 16} s");
                wire.Hold(1000 * (step.Number % 16));
                break;
            case Deed.Slow:
                wire.Delay = 20 + 2 * step.Number;
                Tell($"the line takes {wire.Delay} ms");
                break;
            case Deed.RestartBackend:
                Tell("the back end is started anew");
                Restart();
                break;
        }
        if (told_.Count > before) told_[before] = $"{number,3} {told_[before]}";
    }

    /// <summary>Rolls and moves for so many seconds, or until something is reached.</summary>
    private void PlayFor(double seconds, Func<bool>? isReached = null)
    {
        var end = Clock.RealTime + seconds;
        bool IsOver() => Clock.RealTime >= end || isReached?.Invoke() == true;
        // A tap on a pawn would hit what lies over it.
        while (!IsOver())
        {
            PlayOn(() => IsOver() || PopupController.Instance.IsAnyPopupActive());
            Pass(() => IsOver() || !PopupController.Instance.IsAnyPopupActive());
        }
    }

    /// <summary>Waits for something, but not for ever.</summary>
    private bool Comes(double seconds, Func<bool> happened)
    {
        var end = Clock.RealTime + seconds;
        var has = false;
        Pass(() => (has = happened()) || Clock.RealTime >= end);
        return has;
    }

    // Presses

    /// <summary>What can be read. Closed popups have become transparent.</summary>
    private IEnumerable<string> Texts => stage.Scenes.FindComponents<Label>().Where(label => label.Text.Length > 0 && IsSeen(label.Object)).Select(label => label.Text);
    private bool Reads(string token) => Texts.Contains(LanguageManager.Instance.GetText(token));

    private static bool IsSeen(SceneObject item)
    {
        for (var around = item; around != null; around = around.Parent)
            if (around.GetComponent<CanvasGroup>() is { Opacity: 0 }) return false;
        return true;
    }

    private Engine.Button[] Ways => [.. stage.Scenes.FindComponents<Engine.Button>()
        .Where(button => ways_.Contains(button.Object.Name) && button.Object.IsActive && button.Interactable && IsFree(button.Object))];

    private void Press(int number)
    {
        if (Ways is { Length: > 0 } ways) Press(ways[number % ways.Length]);
        else if (InLobby && !Match.IsJoiningRoom() && number % 2 == 0) Sit(number);
    }

    private void Leave()
    {
        if (!SceneController.Instance.IsInGame()) return;
        foreach (var id in new[] { "LeaveButton", "PrimaryButton" })
        {
            if (!Ways.Any(way => way.Object.Name == id)) play.Press(Key.Escape);
            PlayFor(.6);
            if (Ways.FirstOrDefault(way => way.Object.Name == id) is { } way) Press(way);
        }
    }

    private void Press(Engine.Button way)
    {
        var id = way.Object.Name;
        Tell($"presses {id}: {way.Label?.Text}");
        if (id == "declineButton" || id == "PrimaryButton" && Reads("REMATCH_CANCEL_CONFIRMATION")) SayNo();
        else if (id is "RematchBtn" or "acceptButton" or "NextBtn" or "NextButton" or "StartButton" && !IsShown(POPUPS.REMATCH_SENDER)) Want();
        play.Tap(way.Object);
    }

    /// <summary>Goes to a table of the evening's kind: friends have one already, or come to the player's.</summary>
    private void Sit(int number)
    {
        Want();
        PutLine();
        DuzuCache.StreakInfoShown = true;
        var mode = table_ is TableChoice.TeamsGuest or TableChoice.TeamsHost ? GameType.TYPE_2v2 : GameType.TYPE_PRIVATE;
        var color = ConstantsDuzu.GameColorOrder[0];
        var free = companions_.Where(companion => companion.IsHome).ToArray();
        Tell($"goes to a table: {table_}, {rule_}, {free.Length} others");
        switch (table_)
        {
            case TableChoice.Two or TableChoice.Four:
                var type = table_ == TableChoice.Two ? GameType.TYPE_1v1 : GameType.TYPE_4p;
                // Some come first, and some find the player there.
                foreach (var companion in free) wire.Time.After(number++ * 700 % 2800, () => companion.Sit(client => client.Join(rule_, type, Bet)));
                Match.TryRoomJoin(rule_, type, Bet, color);
                break;
            case TableChoice.FriendsGuest or TableChoice.TeamsGuest:
                var host = companions_.Find(companion => !companion.IsHome && companion.Client.Game != null) ?? free[0];
                if (host.IsHome) host.Sit(client => client.OpenPrivateTable(rule_, mode, Bet));
                if (!Comes(5, () => host.Client.Game != null)) break;
                Invite(free.Where(companion => companion.IsHome), host.Client.Game!.RoomId, number);
                Match.TryRoomJoin(rule_, GameType.TYPE_PRIVATE, Bet, color, host.Client.Game.RoomId);
                break;
            default:
                if (table_ == TableChoice.WithFriend) Match.TryRoomJoin(rule_, GameType.TYPE_2v2, Bet, color, partnerType: TeamPartnerType.FRIENDS);
                else Match.CreatePrivateRoom(rule_, mode, Bet, color);
                if (Comes(10, () => Match.Game != null)) Invite(free, Match.Game!.RoomId, number);
                break;
        }
    }

    private void Invite(IEnumerable<Companion> friends, string room, int number)
    {
        foreach (var friend in friends)
            wire.Time.After(number++ * 900 % 5000, () => friend.Sit(client => client.Join(rule_, GameType.TYPE_PRIVATE, Bet, room)));
    }
}
