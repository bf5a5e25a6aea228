using GameExpand;

namespace Vantry.Game;

/// <summary>Asks the server regularly for these red dots, and passes each number to the feature that it belongs to.</summary>
public sealed class RedPointManager : MonoSingLeton<RedPointManager>
{
    private const float c_Interval = 30;
    private readonly Dictionary<RedPointType, Action<int>> RedPointDic = [];
    private Owned? m_Loop;

    public override void Init() => Scope.Handle<S_USER_RED_POINT_UPDATE>(push => InvokeCallback(push.Info));

    /// <summary>Starts asking. Called again when the login is repeated after a broken connection.</summary>
    public void Initialization()
    {
        m_Loop?.End();
        C_USER_RED_POINT();
        m_Loop = Scope.Repeat(c_Interval, C_USER_RED_POINT);
    }

    /// <summary>Sets who gets the number for a type. Only the first call for a type counts.</summary>
    public void AddLinstener(RedPointType type, Action<int> callback) => RedPointDic.TryAdd(type, callback);

    private void C_USER_RED_POINT() =>
        Scope.Ask(
            new C_USER_RED_POINT(),
            (S_USER_RED_POINT reply) =>
            {
                foreach (var redPoint in reply.List)
                {
                    InvokeCallback(redPoint);
                }
            }
        );

    private void InvokeCallback(USER_RED_POINT_DATA? info)
    {
        if (info != null && RedPointDic.TryGetValue((RedPointType)info.NodeKey, out var callback))
        {
            callback(info.Count ?? 0);
        }
    }
}
