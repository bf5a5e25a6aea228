namespace Vantry.Game;

/// <summary>Packs that aren't offered yet: asks for one as soon as any of what it waits for has happened.</summary>
internal sealed class PackWatch(GameFunctionType function, Action<int> ask)
{
    private readonly Dictionary<int, List<ConditionParam>> m_NeedCheck = [];

    // Asked for, and not answered yet.
    private readonly HashSet<int> m_WaitCheck = [];

    /// <summary>An answer has come: these are still to be watched.</summary>
    public void Watch(IEnumerable<(int Id, List<ConditionParam> Script)> packs)
    {
        m_WaitCheck.Clear();
        m_NeedCheck.Clear();
        foreach (var (id, script) in packs)
        {
            m_NeedCheck.Add(id, script);
        }
    }

    /// <summary>No answer came.</summary>
    public void Forget(int pack) => m_WaitCheck.Remove(pack);

    /// <summary>Something of this kind has changed.</summary>
    public void Verify(Condition kind) => Verify(asked => asked.Condition == kind);

    /// <summary>Also what was so before anybody watched.</summary>
    public void VerifyAll() => Verify(static asked => TaskRules.IsState(asked.Condition));

    public void VerifyByServer(int pack)
    {
        if (FunctionUnlockMgr.Instance.IsMeetUnlockCondition(function) && m_WaitCheck.Add(pack))
        {
            ask(pack);
        }
    }

    private void Verify(Predicate<ConditionParam> concerns)
    {
        var met = m_NeedCheck.Where(each => each.Value.Exists(asked => concerns(asked) && IsMet(asked))).Select(static each => each.Key).ToArray();
        Array.ForEach(met, VerifyByServer);
    }

    private static bool IsMet(ConditionParam asked)
    {
        bool isMet = false;
        GameTaskMgr.Instance.VerifyTask(asked, (isComplete, _) => isMet = isComplete);
        return isMet;
    }
}
