using Engine;

namespace Duzu.Backend.Tests.Games;

public sealed class TableVoiceTests : IDisposable
{
    private readonly GameWorld world_ = new();

    public void Dispose() => world_.Dispose();

    [Fact]
    public void Friends_hear_who_opens_their_microphone_and_whoever_comes_back_still_doesnt_hear_whom_they_muted()
    {
        var (host, friend) = (world_.NewPlayer(), world_.NewPlayer());
        var join = new RoomJoinPacket(host.Pid, "", host.Receipt, (int)RuleType.CLASSIC, (int)GameType.TYPE_PRIVATE, betAmount: 100, communicationAddOn: (int)InGameCommunicationAddOn.AUDIO_CHAT);
        join.InitPrivateOptions(100, (int)RuleType.CLASSIC, (int)GameType.TYPE_1v1);
        host.Say(join);
        friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, host.Game!.RoomId);
        Assert.NotEqual("", friend.Last<RoomJoinAckPacket>().CurrentPlayerAvlTalkKeys!["channelKey"]);

        host.Say(new SendMuteStatePacket(false, host.Pid));
        Assert.Equal((host.Pid, false), (friend.Last<SelfMuteUpdateAckPacket>().pid, friend.Last<SelfMuteUpdateAckPacket>().muteState));
        friend.Say(new SendMuteStatePacket(true, host.Pid));
        host.Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => friend.Game!.IsActive());
        var game = friend.Game!;
        world_.Cut(friend);
        var back = world_.Connect(friend.Pid);
        back.ComeBack(game);
        var told = back.Last<ReconnectAckPacket>();
        Assert.Equal((true, false, true), (told.localMuteState![host.Pid], told.selfMuteState![host.Pid], told.selfMuteState[friend.Pid]));
    }
}
