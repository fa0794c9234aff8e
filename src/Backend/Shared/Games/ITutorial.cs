namespace Duzu.Backend.Games;

public interface ITutorial
{
    /// <summary>Begins a lesson at somebody's table.</summary>
    ITableGuide Begin();
}

/// <summary>Arranges one game of the tutorial, and says what is explained in it.</summary>
public interface ITableGuide
{
    BaseSimulationRoom OpenRoom(IRoomMessenger messenger, IRoomHost host, Random random);
    /// <summary>Adds to what the player is told.</summary>
    /// <param name="player">The player who learns.</param>
    /// <param name="packet">The packet that is about to be said.</param>
    /// <param name="tell">Says something else after it.</param>
    void Complete(LocalGamePlayer player, InGamePacket packet, Action<InGamePacket> tell);
}
