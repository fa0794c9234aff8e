/*
 * Holds experiment names as compile-time constants, so assemblies that use them must be rebuilt
 * after a change.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_2V2_BUTTON = "duzu_2v2_button";
    public const string DUZU_ROOM_REJOIN = "duzu_room_rejoin";
    public const string DUZU_DATA_CLEANER = "duzu_data_cleaner";
    public const string DUZU_LOBBY_POINTER_FTUE = "duzu_lobby_pointer_ftue";
}
