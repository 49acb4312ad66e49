/** The frame in which the mall shows another site has this name, by which the operator's own sites know where they are. */
export const frameName = 'within-mall';

/** Whether the mall lies around this page, with a way back to it. */
export const isWithinMall = window.name === frameName;
