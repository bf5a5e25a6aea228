namespace Vantry.Game;

/// <summary>Shows something that was just won. It appears, rises and fades.</summary>
public abstract class UIFetchEntity : EntityUI
{
    private UINode m_Bg = null!;

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_Bg = Find<UINode>("Bg");
        UIReset();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        UIReset();
        base.OnHide(isShutdown, userData);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds) => UpdateUISize();

    protected override void UpdateUISize() => SetScale(1 + 2 * ZoomRatio);

    protected virtual void UIReset()
    {
        m_Bg.Alpha = 1;
        m_Bg.LocalScale = Vector3.Zero;
    }

    protected void Rise()
    {
        m_Bg.LocalPosition = Vector3.Zero;
        WhileShown
            .Sequence()
            .Append(m_Bg.ScaleTo(1, 0.25f).SetEase(Eases.OutBack))
            .Append(m_Bg.MoveYTo(50, 2.2f).SetEase(Eases.OutCubic))
            .Join(WhileShown.Tween(1, 0, 2, alpha => m_Bg.Alpha = alpha).SetEase(Eases.InCubic))
            .OnComplete(HideSelf);
    }
}
