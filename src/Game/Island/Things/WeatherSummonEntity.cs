/*
 * Connects a weather item on the map with WeatherMgr, which holds the state of the summons. On the
 * player's own map the entity registers itself when it is initialised, and it withdraws when
 * hidden. A tap opens the summon form or, if a summons is already under way, a prompt. The timer
 * above the item is a separate widget that must be moved and layered along with it.
 */
namespace Vantry.Game;

/// <summary>The entity of an item with which the player calls a weather.</summary>
public sealed class WeatherSummonEntity : MergeItemEntity
{
    private readonly EntityWidget<UIWeatherSummonTimerEntity> m_UITimer = new();

    /// <summary>Shows the time until the called weather begins, and then until it ends.</summary>
    public void ShowUITimer()
    {
        // The widget loads with a delay, so a call while it is loading or shown must not start
        // another.
        if (m_UITimer is { Entity: null, IsLoading: false })
        {
            m_UITimer.Show(
                "EntityUI/UIWeatherSummonTimer",
                id => new UIWeatherSummonTimerEntityData(id, Node.LocalPosition, OffsetAbove(2), SortingLayers.ItemAndElf, 8)
            );
        }
    }

    public void HideUIProgressEntity() => m_UITimer.Hide();

    public void PlayIdleAnim() => AnimComponent.PlayIdleAnim();

    public void PlayWorkAnim() => AnimComponent.PlayWorkAnim(true);

    public override void CheckClickInteractiveShowUI()
    {
        if (ItemDef.TapDouble && !Dead && WeatherMgr.Instance.StartWeatherSummonFlagValue < 1)
        {
            ShowButton("Common/Btn/Open", OffsetAbove(1.2f), static data => data.IsShowClickToUseInteractiveUI = true);
        }
    }

    public override void TryClickGeneration(bool isDoubleClick, bool isCanContinue)
    {
        EndClickInteractiveShowUI(false);
        var weather = WeatherMgr.Instance;
        // The kind of tap must match the item: one set to double taps ignores single ones, and the
        // reverse.
        if (isDoubleClick != ItemDef.TapDouble || !weather.IsUnlocked || weather.CurrDRWeather == null)
        {
            return;
        }

        if (weather.StartWeatherSummonFlagValue > 0)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.OneWeatherAtATime);
        }
        else
        {
            GameEntry.UI.OpenUIForm(UIFormId.WeatherSummonForm, Ctrl);
        }
    }

    public override void SetLoaclPos(Vector3 pos)
    {
        base.SetLoaclPos(pos);
        // Null until the widget has loaded; it then takes its place from the node's current
        // position.
        m_UITimer.Entity?.UpdatePos(pos);
    }

    public override void TryUpdateUILayerFollow(bool isTop)
    {
        base.TryUpdateUILayerFollow(isTop);
        m_UITimer.Entity?.UpdateLayer(SortingGroup);
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        if (!MapMgr.Instance.isFriendMap)
        {
            // Registered first, so that the manager knows the entity when it decides about the
            // timer.
            WeatherMgr.Instance.SetWeatherSummonEntity(this);
            WeatherMgr.Instance.JudgeAndShowWeatherSummonUITimer();
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        WeatherMgr.Instance.ForgetWeatherSummonEntity(this);
        HideUIProgressEntity();
        base.OnHide(isShutdown, userData);
    }
}
