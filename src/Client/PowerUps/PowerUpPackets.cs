using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>The dice that the player has paid for and chooses from; none when there was nothing to buy. Of others it only says that they choose.</summary>
[GameMessage("PSA")]
public sealed class PowerupSelectAckPacket : InGamePacket
{
    public string RoomId = "";
    public int Index;
    public int PowerupCount, PowerupPrice, NextPowerupPrice, PlayerCurrency;
    public Dictionary<string, int> PowerupDiceMeta = [];

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(INDEX, ref Index);
        mp.Read(POWERUP_COUNT, ref PowerupCount);
        mp.Read(POWERUP_PRICE, ref PowerupPrice);
        mp.Read(NEXT_POWERUP_PRICE, ref NextPowerupPrice);
        mp.Read(GEMS, ref PlayerCurrency);
        mp.ReadDiceMeta(RunningMatch.RoomNumber(""), PowerupDiceMeta, []);
    }
}

/// <summary>Whether the player is offered re-rolls from now on.</summary>
[GameMessage("PGPA")]
public sealed class GamePrefUpdateAck : InGamePacket
{
    public string RoomId = "";
    public bool RerollEnabled;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        RerollEnabled = mp[PLAYER_GAME_PREF][REROLL_ENABLE].Bool;
    }
}
