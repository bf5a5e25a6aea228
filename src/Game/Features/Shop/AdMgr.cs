using User;

namespace Vantry.Game;

/// <summary>What can be had for watching an advert.</summary>
public sealed class AdMgr : SingLeton<AdMgr>
{
    private readonly Dictionary<int, uint> m_AdDataDict = [];

    public void AdServerDataInit(List<ADV_LIST> list)
    {
        m_AdDataDict.Clear();
        list.ForEach(each => m_AdDataDict[each.Type] = each.Status ?? 0);
    }
}
