/*
 * Plays private two-player tables with audio chat in a simulated world and checks what the host's
 * voice state counts, which talk keys the packets carry and who is muted for whom. The order is
 * the same throughout: the host opens the table, the friend joins by the host's room id, the host
 * starts, and time passes until the friend's game is active. xUnit builds a new instance for each
 * case, so no case sees another's world.
 */
using Duzu.Backend.Voice;

namespace Duzu.Backend.Tests;

public sealed class TableVoiceTests : IDisposable
{
    private readonly GameWorld world_ = new();

    public void Dispose() => world_.Dispose();

    private static RoomJoinPacket TableOf(ScriptedClient host)
    {
        var join = new RoomJoinPacket(host.Pid, "", host.Receipt, (int)RuleType.CLASSIC, (int)GameType.TYPE_PRIVATE, betAmount: 100,
            communicationAddOn: (int)InGameCommunicationAddOn.AUDIO_CHAT);
        join.InitPrivateOptions(100, (int)RuleType.CLASSIC, (int)GameType.TYPE_1v1);
        return join;
    }

    [Fact]
    public void Each_game_that_friends_talk_in_is_paid_and_without_the_wish_for_it_the_next_one_is_silent()
    {
        var (host, friend) = (world_.NewPlayer(), world_.NewPlayer());
        int Used() => world_.States.Read<VoiceState>(host.Pid).used;
        // The running game has to be over before a rematch is asked for. The wish for talk travels
        // in the host's request, so each rematch can choose anew.
        void PlayAgain(InGameCommunicationAddOn addOn)
        {
            world_.PassUntil(() => host.Game!.IsGameOver);
            host.Say(new RematchRequestPacket(host.Game!.RoomId, (int)addOn));
            friend.Say(new RematchAcceptPacket());
            host.Say(new GameStartActionPacket(false, 0));
            world_.PassUntil(() => friend.Game!.IsActive());
        }

        host.Say(TableOf(host));
        friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, host.Game!.RoomId);
        host.Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => friend.Game!.IsActive());
        Assert.Equal(1, Used());
        PlayAgain(InGameCommunicationAddOn.AUDIO_CHAT);
        Assert.Equal(2, Used());
        Assert.NotEqual("", friend.Last<RematchAckPacket>().CurrentPlayerAvlTalkKeys!["channelKey"]);
        PlayAgain(InGameCommunicationAddOn.NONE);
        Assert.Equal(2, Used());
        // Without the wish the keys are null as a whole, not a map with an empty channelKey.
        Assert.Null(friend.Last<RematchAckPacket>().CurrentPlayerAvlTalkKeys);
        Assert.Null(friend.Last<BootCollectPacket>().CurrentPlayerAvlTalkKeys);
        Assert.Empty(world_.Failures);
    }

    [Theory]
    [InlineData(0, false), InlineData(1, false), InlineData(0, true)]
    public void A_broken_game_gives_back_what_talking_in_it_has_cost(int clips, bool isTableAlone)
    {
        var (host, friend) = (world_.NewPlayer(), world_.NewPlayer());
        // The clips are saved before the game starts, as the start takes its cost from them: 0
        // clips give (1, 0) below, 1 clip gives (0, 1).
        world_.Change(() =>
        {
            var state = world_.States.Read<VoiceState>(host.Pid);
            state.clips = clips;
            world_.States.Save(state);
        });
        (int, int) Used() => world_.States.Read<VoiceState>(host.Pid) is var state ? (state.used, state.clipsUsed) : default;
        host.Say(TableOf(host));
        friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, host.Game!.RoomId);
        host.Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => friend.Game!.IsActive());
        Assert.Equal((1 - clips, clips), Used());
        // Either this one game, found by the id kept in the host's state, is returned, or the
        // whole world restarts. Both must bring the two counts back to zero.
        if (isTableAlone) world_.Service<Bets>().Return(world_.States.Read<VoiceState>(host.Pid).game);
        else world_.Restart();
        Assert.Equal((0, 0), Used());
    }

    [Fact]
    public void Friends_hear_who_opens_their_microphone_and_whoever_comes_back_still_doesnt_hear_whom_they_muted()
    {
        var (host, friend) = (world_.NewPlayer(), world_.NewPlayer());
        host.Say(TableOf(host));
        friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, host.Game!.RoomId);
        Assert.NotEqual("", friend.Last<RoomJoinAckPacket>().CurrentPlayerAvlTalkKeys!["channelKey"]);

        host.Say(new SendMuteStatePacket(false, host.Pid));
        Assert.Equal((host.Pid, false), (friend.Last<SelfMuteUpdateAckPacket>().pid, friend.Last<SelfMuteUpdateAckPacket>().muteState));
        // The friend names the host's pid, not their own, so this mutes the host for the friend
        // only.
        friend.Say(new SendMuteStatePacket(true, host.Pid));
        host.Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => friend.Game!.IsActive());
        // Kept before the cut, because the new connection needs the game to come back to.
        var game = friend.Game!;
        world_.Cut(friend);
        var back = world_.Connect(friend.Pid);
        back.ComeBack(game);
        var told = back.Last<ReconnectAckPacket>();
        // In order: the friend muted the host, the host's microphone is open, and the friend's own
        // is still muted as they never opened it.
        Assert.Equal((true, false, true), (told.localMuteState![host.Pid], told.selfMuteState![host.Pid], told.selfMuteState[friend.Pid]));
    }
}
