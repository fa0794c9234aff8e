namespace Duzu;

internal static class DiceMeta
{
    /// <summary>
    /// The dice promised to each power-up ("0" is the plain roll). Games with one die scramble the values;
    /// games with two list them by power-up.
    /// </summary>
    public static void ReadDiceMeta(this JSONNode mp, int roomNumber, Dictionary<string, int> single, Dictionary<string, List<int>> pairs)
    {
        var scramble = mp[PacketConstants.FID.ASSET_NUM].Int;
        foreach (var (key, list) in mp[PacketConstants.FID.NEXT_DICE_META].Entries)
        {
            if (RunningMatch.IsParcheesi)
            {
                if (!pairs.TryGetValue(key, out var values)) pairs[key] = values = [];
                values.AddRange(list.Select(value => value.Int));
            }
            else if (key.NumberOr0() is var number and not 0)
            {
                foreach (var powerup in list) single[powerup.Text] = Utils.decodeNum(number, scramble, roomNumber);
            }
        }
    }
}
