import { mountApp } from './mountApp.tsx';

mountApp();
