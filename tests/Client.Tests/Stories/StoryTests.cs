using System.Globalization;

namespace Duzu.Tests;

/// <summary>
/// Random evenings at the tables: a player who plays and presses anything, companions who answer by themselves, a line that is cut, held up and slow, and a
/// back end that is started anew. Each seed is a story, and plays the same each time; <see cref="CheckRules"/> says what must hold in the end.
/// </summary>
public sealed partial class StoryTests : SlowTable
{
    /// <summary>The buttons that lead on at a table, after a game and in questions about them, and how likely each is pressed: who goes home meets little.</summary>
    private static readonly Dictionary<string, int> ways_ = new()
    {
        ["RematchBtn"] = 12, ["acceptButton"] = 8, ["StartButton"] = 8, ["PrimaryButton"] = 4, ["declineButton"] = 3, ["SecondaryButton"] = 3, ["ContinueButton"] = 3,
        ["NextBtn"] = 2, ["LobbyBtn"] = 1, ["SpectateBtn"] = 1, ["LobbyButton"] = 2, ["NextButton"] = 2, ["LeaveButton"] = 1,
    };

    private enum Deed { PlayNearEnd, PlayToEnd, Begin, Rest, Press, Leave, Cut, Hold, Slow, RestartBackend }

    /// <param name="Pause">Seconds before it, in which the player plays on.</param>
    /// <param name="Number">Says how, how long, or which.</param>
    private sealed record Step(Deed Deed, double Pause, int Number);

    private readonly List<string> told_ = [];
    private readonly List<Companion> companions_ = [];
    private RuleType rule_;
    private TableChoice table_;

    private enum TableChoice { Two, FriendsGuest, FriendsHost, WithFriend, TeamsGuest, TeamsHost, Four }

    /// <summary>The first story and the last one. DUZU_STORIES names others: 1-1000, or 7, of which it tells more.</summary>
    private static int[] Asked => [.. (Environment.GetEnvironmentVariable("DUZU_STORIES") ?? "1-16").Split('-')
        .Select(number => int.Parse(number, CultureInfo.InvariantCulture))];
    public static TheoryData<int> Seeds => [.. Enumerable.Range(Asked[0], Asked[^1] - Asked[0] + 1)];
    private static bool IsOneStory => Asked[0] == Asked[^1];

    [Theory, MemberData(nameof(Seeds))]
    public void An_evening_breaks_no_rule(int seed)
    {
        var skipped = (Environment.GetEnvironmentVariable("SKIP") ?? "").Split(',').ToHashSet();
        try
        {
            Begin(seed);
            var steps = Imagine(new(seed)).ToArray();
            for (var i = 0; i < steps.Length; i++)
                if (!skipped.Contains($"{i + 1}")) Do(steps[i], i + 1);
            CheckRules();
        }
        catch (Exception failure)
        {
            var place = failure is Xunit.Sdk.XunitException ? "" : failure.StackTrace;
            Assert.Fail($"Story {seed}: {failure.Message}\n{string.Join('\n', told_)}\n{place}\n{(IsOneStory || Engine.Log.Failures > 0 ? SumUpLog() : "")}");
        }
    }

    /// <summary>
    /// Most that can go wrong does so around the beginning and the end of a game, when something is done on a line that has just become bad, or good.
    /// </summary>
    private static IEnumerable<Step> Imagine(Random dice)
    {
        Deed[] troubles = [Deed.Cut, Deed.Cut, Deed.Cut, Deed.Hold, Deed.Hold, Deed.Slow], deeds = [.. Enumerable.Repeat(Deed.Press, 8), Deed.Leave];
        Step Next(double longest, params Deed[] choice) =>
            new(choice[dice.Next(choice.Length)], Math.Round(longest * Math.Pow(dice.NextDouble(), 2), 2), dice.Next(1000));
        for (var games = dice.Next(1, 4); games > 0; games--)
        {
            yield return Next(0, Deed.Begin);
            for (var count = dice.Next(3); count > 0; count--)
            {
                if (dice.Next(3) > 0) yield return Next(8, troubles);
                yield return Next(dice.Next(2) == 0 ? 6 : 1, Deed.Press, Deed.Leave);
            }
            yield return Next(1, Deed.PlayNearEnd);
            if (dice.Next(2) == 0) yield return Next(6, troubles);
            if (dice.Next(4) > 0) yield return Next(0, Deed.PlayToEnd);
            for (var count = dice.Next(1, 8); count > 0; count--)
            {
                if (dice.Next(5) < 2) yield return Next(4, dice.Next(25) == 0 ? [Deed.RestartBackend] : troubles);
                yield return Next(dice.Next(4) == 0 ? 12 : 2, deeds);
            }
            if (games > 1) yield return Next(0, Deed.Rest);
        }
    }

    private void Tell(string what) => told_.Add($"{Clock.RealTime - began_,8:0.00} {what}");

    private void Begin(int seed)
    {
        seed_ = seed * 1000;
        var dice = new Random(-seed);
        rule_ = dice.Next(16) switch { < 14 => RuleType.RUSH, 14 => RuleType.BOLT, _ => RuleType.CLASSIC };
        // Those come first at which more can happen.
        table_ = (TableChoice)(int)(7 * Math.Pow(dice.NextDouble(), 1.6));
        ShortenRush();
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
    }

    private void Do(Step step, int number)
    {
        PlayFor(step.Pause);
        var before = told_.Count;
        switch (step.Deed)
        {
            case Deed.PlayNearEnd:
                Tell($"plays until {step.Number % 6} s before the end");
                PlayGame(() => Match.IsRush() && Match.IsActive() && Game.GetSecondsRemaining() <= step.Number % 6);
                break;
            case Deed.PlayToEnd:
                Tell("plays to the end");
                PlayGame(() => false);
                break;
            case Deed.Begin:
                if (Match.IsActive()) break;
                GoHome();
                Sit(step.Number);
                break;
            case Deed.Rest: CheckTable(); break;
            case Deed.Press: Press(step.Number); break;
            case Deed.Leave: Leave(); break;
            case Deed.Cut:
                Tell($"the line is cut for {CutFor(step.Number):0.#} s");
                break;
            case Deed.Hold:
                Tell($"the line is held up for {step.Number % 16} s");
                wire.Hold(1000 * (step.Number % 16));
                break;
            case Deed.Slow:
                wire.Delay = 20 + step.Number * 17 / 10;
                Tell($"the line takes {wire.Delay} ms");
                break;
            case Deed.RestartBackend:
                Tell("the back end is started anew");
                Restart();
                break;
        }
        if (told_.Count > before) told_[before] = $"{number,3} {told_[before]}";
    }

    /// <summary>Plays a game that runs or begins soon until it's over, or until something is reached.</summary>
    private void PlayGame(Func<bool> isReached)
    {
        var patience = Clock.RealTime + 20;
        PlayFor(100, () =>
        {
            if (Match.IsActive() && !wire.IsCut) patience = Clock.RealTime;
            return Clock.RealTime > patience || Match.Game is { IsGameOver: true } || InLobby && !Match.IsJoiningRoom() || isReached();
        });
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
        .Where(button => ways_.ContainsKey(button.Object.Name) && button.Object.IsActive && button.Interactable && IsFree(button.Object))];

    private void Press(int number)
    {
        var (look, ways) = (0.0, Array.Empty<Engine.Button>());
        // What is to be pressed may open only now.
        Comes(number % 4, () =>
        {
            if (Clock.RealTime < look) return false;
            look = Clock.RealTime + .2;
            return (ways = Ways).Length > 0 || InLobby;
        });
        if (ways.SelectMany(way => Enumerable.Repeat(way, ways_[way.Object.Name])).ToArray() is { Length: > 0 } choice)
        {
            if (choice.Length > 1 || number % 4 == 0) Press(choice[number % choice.Length]);
        }
        else if (InLobby && !Match.IsJoiningRoom() && number % 4 == 0) Sit(number);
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
        if (id == "declineButton" && IsShown(POPUPS.REMATCH_RECIEVER) || id == "PrimaryButton" && Reads("REMATCH_CANCEL_CONFIRMATION"))
        {
            // Who has gone on to another table means only the last one.
            if (!Match.IsJoiningRoom()) SayNo();
        }
        else if (id is "RematchBtn" or "acceptButton" or "NextBtn" or "NextButton" or "StartButton" && !IsShown(POPUPS.REMATCH_SENDER)) Want();
        var played = id == "PrimaryButton" && way.Label?.Text == LanguageManager.Instance.GetText("LEAVE_GAME_TOKEN") && Match.IsActive() ? Game.RoomId : "";
        if (id is "ContinueButton" or "acceptButton") left_ = "";
        play.Tap(way.Object);
        // Newcomers are asked why, and leave only with their answer.
        if (played.Length > 0 && !Match.IsPresent) left_ = played;
    }

    /// <summary>Goes to a table of the evening's kind: friends have one already, or come to the player's.</summary>
    private void Sit(int number)
    {
        Want();
        PutLine();
        DuzuCache.StreakInfoShown = true;
        var mode = table_ is TableChoice.TeamsGuest or TableChoice.TeamsHost ? GameType.TYPE_2v2 : GameType.TYPE_PRIVATE;
        var color = ConstantsDuzu.GameColorOrder[0];
        var free = companions_.Where(companion => companion.IsFree).ToArray();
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
                var host = companions_.Find(companion => !companion.IsHome && companion.Client.Game != null) ?? companions_[0];
                if (host.IsHome) host.Sit(client => client.OpenPrivateTable(rule_, mode, Bet));
                if (!Comes(5, () => host.Client.Game != null)) break;
                left_ = "";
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
