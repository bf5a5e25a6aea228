using GameExpand;

namespace Vantry.Game;

/// <summary>What only the server knows of, because others did it.</summary>
public enum RedPointType
{
    None,
    Friends,
    SocialClub
}

/// <summary>Asks the server what waits for the player, and hands each number to the feature whose it is.</summary>
public sealed class RedPointManager : MonoSingLeton<RedPointManager>
{
    private const float c_Interval = 30;
    private readonly Dictionary<RedPointType, Action<int>> RedPointDic = [];
    private Owned? m_Loop;

    public override void Init() => Scope.Handle<S_USER_RED_POINT_UPDATE>(push => Tell(push.Info));

    /// <summary>From now on, also when the connection was lost and the login begins again.</summary>
    public void Initialization()
    {
        m_Loop?.End();
        C_USER_RED_POINT();
        m_Loop = Scope.Repeat(c_Interval, C_USER_RED_POINT);
    }

    /// <summary>The first who asks for a kind hears of it.</summary>
    public void AddLinstener(RedPointType type, Action<int> callback) => RedPointDic.TryAdd(type, callback);

    private void C_USER_RED_POINT() => Scope.Ask(new C_USER_RED_POINT(), (S_USER_RED_POINT reply) =>
    {
        foreach (var each in reply.List)
        {
            Tell(each);
        }
    });

    private void Tell(USER_RED_POINT_DATA? info)
    {
        if (info != null && RedPointDic.TryGetValue((RedPointType)info.NodeKey, out var callback))
        {
            callback(info.Count ?? 0);
        }
    }
}
